import { useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import type { Settings } from '@/core/document/document';
import { prayersAt } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { prayerAtHand } from '@/core/prayer/context';
import { tryCalculate } from '@/core/prayer/day';
import { hijriDisplayDate, placeDay } from '@/core/prayer/hijri';
import type { I18n } from '@/core/text/i18n';
import { playHaptic } from '@/src/platform/haptics';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { PausedClock } from '@/src/ui/PausedClock';
import type { ChromeDates } from './Chrome';
import { HomeReady } from './HomeReady';
import { SetupCard } from './SetupCard';

/**
 * The first tab. Its clock pauses while another screen covers it, so that it doesn't re-render until it is seen again.
 */
export function Home() {
  const setupComplete = settings.use((chosen) => chosen.setupComplete);
  return (
    <>
      {setupComplete && <PrayerStartHaptic />}
      <PausedClock paused={!useIsFocused()}>
        <HomeContent setupComplete={setupComplete} />
      </PausedClock>
    </>
  );
}

function HomeContent({ setupComplete }: { setupComplete: boolean }) {
  const dates = useView(chromeDates);
  const calculable = useView((now, chosen) => tryCalculate(() => prayersAt(now, chosen)) !== null);
  return setupComplete && calculable ? (
    <HomeReady dates={dates} />
  ) : (
    <SetupCard dates={dates} placeChosen={setupComplete} />
  );
}

function chromeDates(now: Date, settings: Settings, i18n: I18n): ChromeDates {
  const today = placeDay(now, settings.location.zone ?? '');
  return {
    hijri: i18n.hijriParts(hijriDisplayDate(now, settings), reckoningOf(settings)),
    gregorian: i18n.dateWith(today, { weekday: 'long', month: 'long', day: 'numeric' }),
  };
}

/** Plays a haptic when a prayer begins, also while another screen is in front. */
function PrayerStartHaptic() {
  const prayer = useView((now, chosen) => {
    const context = tryCalculate(() => prayersAt(now, chosen));
    return (context && prayerAtHand(context)?.prayer) ?? null;
  });
  const before = useRef(prayer);
  useEffect(() => {
    if (prayer && prayer !== before.current) void playHaptic('success');
    before.current = prayer;
  }, [prayer]);
  return null;
}
