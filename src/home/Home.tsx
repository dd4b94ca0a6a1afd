import type { Settings } from '@/core/document/document';
import { prayersAt } from '@/core/document/updaters';
import { ifCalculable } from '@/core/prayer/day';
import { hijriDisplayDate, placeDay } from '@/core/prayer/hijri';
import type { I18n } from '@/core/text/i18n';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import type { ChromeDates } from './Chrome';
import { HomeReady } from './HomeReady';
import { SetupCard } from './SetupCard';

/** The screen that the app opens on. */
export function Home() {
  const setupComplete = settings.use((chosen) => chosen.setupComplete);
  const dates = useView(chromeDates);
  const calculable = useView((now, chosen) => ifCalculable(() => prayersAt(now, chosen)) !== null);
  return setupComplete && calculable ? (
    <HomeReady dates={dates} />
  ) : (
    <SetupCard dates={dates} placeChosen={setupComplete} />
  );
}

function chromeDates(now: Date, settings: Settings, i18n: I18n): ChromeDates {
  const today = placeDay(now, settings.location.zone ?? '');
  return {
    hijri: i18n.hijriParts(hijriDisplayDate(now, settings), settings.hijriAdjustDays),
    gregorian: i18n.dateWith(today, { weekday: 'long', month: 'long', day: 'numeric' }),
  };
}
