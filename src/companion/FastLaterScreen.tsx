import { useLocalSearchParams } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { countsOn } from '@/core/companion/fast-count';
import { withNoticedLater } from '@/core/companion/fast-day';
import { reckoningOf } from '@/core/masjid/reckoning';
import type { CivilDate } from '@/core/prayer/civil-date';
import { goBackOrHome } from '@/src/state/openers';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { TodaysFastSheet } from './FastSheets';

/** Opened from the notice after iftar by users who will make the day up. Saves that at once, and asks for how long. */
export function FastLaterScreen() {
  const { day } = useLocalSearchParams<{ day?: string }>();
  const counts = settings.use((now) => isDate(day) && countsOn(day, now));
  const [kept, setKept] = useState<boolean | null>(null);
  const [open, setOpen] = useState(true);
  const keep = useEffectEvent((date: CivilDate) => {
    const reckoning = reckoningOf(settings.read());
    setKept(person.update((now) => withNoticedLater(now, date, reckoning), { quiet: true }));
  });
  useEffect(() => {
    if (counts && isDate(day)) return keep(day);
    // After a link has opened the app, it takes a moment until there is a screen to go back to.
    const soon = setTimeout(goBackOrHome);
    return () => clearTimeout(soon);
  }, [counts, day]);
  if (kept === null || !isDate(day)) return null;
  return (
    <TodaysFastSheet
      day={day}
      from="later"
      refusedAtOpen={!kept}
      open={open}
      onClose={() => setOpen(false)}
      onGone={goBackOrHome}
    />
  );
}

const isDate = (text?: string): text is CivilDate => /^\d{4}-\d{2}-\d{2}$/.test(text ?? '');
