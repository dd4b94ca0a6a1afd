import type { CivilDate } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import type { FardPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';

/** Why a playlist suits the hour. */
type ForNowWhy =
  | { kind: 'began'; prayer: FardPrayer; minutes: number }
  | { kind: 'friday' }
  | { kind: 'tonight' }
  | { kind: 'after'; prayer: FardPrayer };

export type ForNowPick = { id: 'prayer' | 'friday' | 'sleep'; why: ForNowWhy };

/** For this long after a prayer begins, the playlist for after it is suggested. */
const AFTER_PRAYER_MINUTES = 45;
const TONIGHT: ForNowPick = { id: 'sleep', why: { kind: 'tonight' } };

/** Picks the playlist that suits a moment. Without prayer times, always the night's. `date` is the place's own date. */
export function playlistForNow(context: PrayerContext | null, at: Date, date: CivilDate): ForNowPick {
  if (!context) return TONIGHT;
  const { previous, today } = context;
  const minutes = (Number(at) - Number(previous.start)) / 60_000;
  if (minutes >= 0 && minutes <= AFTER_PRAYER_MINUTES)
    return {
      id: 'prayer',
      why: { kind: 'began', prayer: previous.prayer, minutes: Math.max(1, Math.round(minutes)) },
    };
  // An Islamic day begins at sunset: Friday starts on Thursday evening.
  const weekday = new Date(`${date}T00:00Z`).getUTCDay();
  const friday = at >= today.maghrib ? weekday === 4 : weekday === 5;
  if (friday) return { id: 'friday', why: { kind: 'friday' } };
  if (at >= today.isha || at < today.fajr) return TONIGHT;
  return { id: 'prayer', why: { kind: 'after', prayer: previous.prayer } };
}

export function whyText(why: ForNowWhy, { t, prayer, number }: I18n): string {
  switch (why.kind) {
    case 'began':
      return t('player.listen.why.began', { prayer: prayer(why.prayer), n: number(why.minutes) });
    case 'after':
      return t('player.listen.why.after', { prayer: prayer(why.prayer) });
    default:
      return t(`player.listen.why.${why.kind}`);
  }
}
