import type { Settings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { computePrayerContext, type PrayerContext } from '@/core/prayer/context';
import { tryCalculate } from '@/core/prayer/day';
import { hijriDisplayDate } from '@/core/prayer/hijri';
import type { I18n } from '@/core/text/i18n';
import { type FalakPreview, SAMPLE_IQAMAH_MINUTES } from './preview';
import { falakHourAngle } from './sky';
import { type FalakGem, type FalakMoment, type FalakView, falakMomentView, falakView } from './view';

// What the falak shows on the home, with the words under it.

type FalakHome = {
  view: FalakView;
  /** The falak's words tell of another moment than the home's hero. */
  ownWords: boolean;
  previewTime: string | null;
  /** The shown day's sunrise, as an hour angle. */
  sunrise: number;
  /** The words of the Moon's chip. */
  moonDay: string;
  /** The number of the Earth's picture for now, whatever is previewed. */
  earthNow: number;
  /** The name of the dive that is shown, a new one each time; "" on the dial. */
  dive: string;
};

type ShownMoment = {
  preview: FalakPreview | null;
  moment: FalakMoment | null;
  /** Whether there are pictures of the user's region to dive into. */
  inRegion: boolean;
};

/** What the falak shows: the previewed moment, else that of a prayer's beginning, else now. */
export function falakHome(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  { preview, moment, inRegion }: ShownMoment,
): FalakHome {
  const previewContext =
    preview && tryCalculate(() => computePrayerContext(preview.at, toCalcSettings(settings)));
  const now = falakView(context, settings, i18n, { dive: false });
  const view =
    preview && previewContext
      ? falakView(previewContext, settings, i18n, {
          sampleIqamahMinutes: SAMPLE_IQAMAH_MINUTES,
          dive: inRegion && preview.kind === 'tap',
        })
      : moment && inRegion
        ? falakMomentView(context, settings, i18n)
        : now;
  const { today } = previewContext ?? context;
  const hijri = hijriDisplayDate(preview?.at ?? context.at, settings);
  const isWindow = view.stage === 'window';
  const dive = preview?.kind === 'tap' ? preview.id : moment?.key;
  return {
    view,
    ownWords: preview !== null || (moment !== null && isWindow),
    previewTime: preview && i18n.t('falak.preview', { time: i18n.time(preview.at) }),
    sunrise: falakHourAngle(today.sunrise, today.dhuhr),
    moonDay: i18n.t('stage.falak.moonDay', { day: i18n.hijriParts(hijri, reckoningOf(settings)).day }),
    earthNow: now.earthFrame,
    dive: isWindow ? `${view.prayer} ${dive}` : '',
  };
}

/** Gives the gems the states of the home's rail, so that the two never disagree. */
export const gemsAsOnRail = (
  gems: readonly FalakGem[],
  slots: readonly Pick<FalakGem, 'prayer' | 'state'>[],
): FalakGem[] =>
  gems.map((gem) => ({
    ...gem,
    state: slots.find(({ prayer }) => prayer === gem.prayer)?.state ?? gem.state,
  }));
