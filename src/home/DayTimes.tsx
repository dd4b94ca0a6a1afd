import { router } from 'expo-router';
import type { ComponentProps } from 'react';
import { todayAdhans } from '@/core/adhan/sound';
import { isFastPaused } from '@/core/companion/fast-records';
import { settingsField, subfield } from '@/core/document/settings-fields';
import { silentWithoutNotifications } from '@/core/home/adhan';
import { dayPages } from '@/core/home/day-pages';
import { effectiveMasjid } from '@/core/masjid/in-force';
import { masjidSourceView } from '@/core/masjid/source-line';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import { useFastRow } from '@/src/companion/use-fast-row';
import { openMasjidTimes, openPlace } from '@/src/state/openers';
import { permissions } from '@/src/state/permissions';
import { device, person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { OpenTimes } from './times/OpenTimes';

type Panel = ComponentProps<typeof OpenTimes>;
type Props = Pick<
  Panel,
  | 'page'
  | 'onPage'
  | 'progress'
  | 'frame'
  | 'tablet'
  | 'reducedMotion'
  | 'onFold'
  | 'placeLine'
  | 'onLocate'
  | 'onQiyam'
  | 'onCalc'
> & { onSound: (prayer: FardPrayer) => void };

/** Fills the day panel with the prayer times of a week. Mounted only while the panel is open. */
export function DayTimes({ onSound, ...panel }: Props) {
  const { t } = useI18n();
  const deviceRecords = device.use();
  const personRecords = person.use();
  const { notifications } = permissions.use();
  const fast = useFastRow();
  const { pages, view, amber } = useView(
    (now, chosen, i18n) => {
      const settings = silentWithoutNotifications(chosen, notifications);
      const adhans = todayAdhans(settings, deviceRecords, now);
      const sounding = FARD.filter((prayer) => adhans[prayer].sound !== 'off');
      const sounds = Object.fromEntries(sounding.map((prayer) => [prayer, adhans[prayer].sound]));
      const source = masjidSourceView(settings, now, i18n);
      const sourceLine = source?.text ?? '';
      const fastPaused = isFastPaused(now, settings, personRecords);
      const { pages, ...view } = dayPages(now, settings, i18n, {
        sounds,
        sourceLine,
        fast: fast.row,
        fastPaused,
      });
      const days = pages.map(({ offset, label, dates }) => ({ offset, label, dates }));
      return { pages, view: { ...view, days }, amber: source?.tone === 'amber' };
    },
    [deviceRecords, personRecords, notifications, fast.row],
  );
  const forToday = useView((now, settings) => effectiveMasjid(settings, now).today !== null);
  const { name } = view.masjid;
  const followed = name && forToday ? t('home.times.masjid.today', { masjid: name }) : name;
  return (
    <>
      <OpenTimes
        {...panel}
        pages={pages}
        view={view}
        masjidLine={followed}
        sourceAmber={amber}
        onMasjid={() => openPlace('/masjid')}
        onPlace={() => router.push('/location')}
        onSound={(row) => onSound(row as FardPrayer)}
        onRailIqamah={(railIqamah) =>
          settings.update((now) => subfield(settingsField('ambient'), 'railIqamah').set(now, railIqamah))
        }
        onNoIqamah={openMasjidTimes}
        onFastAction={fast.act}
      />
      {fast.sheet}
    </>
  );
}
