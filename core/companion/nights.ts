import type { Settings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { MINUTE_MS } from '@/core/numbers';
import { addDays, type CivilDate, placeDateAt } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { dayEvents, tryCalculate } from '@/core/prayer/day';
import type { Reckoning } from '@/core/prayer/hijri';
import { beyondTheApp } from './level';
import { ramadanDayOf } from './ramadan';

// A night belongs to the day that it leads into: the evening of the 20th is the 21st night.

const LAST_TEN_FIRST = 21;
const LAST_TEN_NOTICE_MS = 15 * MINUTE_MS;

/** One of the last ten nights of Ramadan; Laylat al-Qadr is sought most in the odd ones. */
export type LastTenNight = { night: number; odd: boolean };

/** The number of the night that is passing, or null by day and outside Ramadan. */
export function ramadanNightAt(
  { at, today, night }: PrayerContext,
  reckoning: Reckoning,
  zone: string,
): number | null {
  if (at >= today.fajr && at < today.maghrib) return null;
  const day = at < today.fajr ? today.fajr : night.end;
  return ramadanDayOf(placeDateAt(day, zone), reckoning);
}

export const lastTenNightAt = (context: PrayerContext, settings: Settings) =>
  lastTen(ramadanNightAt(context, reckoningOf(settings), settings.location.zone ?? ''));

/** The night of Ramadan that begins on the evening of a date. */
export const nightOfEve = (date: CivilDate, reckoning: Reckoning) =>
  ramadanDayOf(addDays(date, 1), reckoning);

/** The evenings that begin one of the last ten nights. */
export function lastTenMarks(dates: readonly CivilDate[], settings: Settings): Map<CivilDate, LastTenNight> {
  return new Map(
    dates.flatMap((date) => {
      const night = lastTen(nightOfEve(date, reckoningOf(settings)));
      return night ? [[date, night]] : [];
    }),
  );
}

/** The notice on one of the last ten nights, soon after maghrib. Null if isha follows at once. */
export function lastTenNotice(date: CivilDate, settings: Settings): (LastTenNight & { at: Date }) | null {
  const night = lastTen(nightOfEve(date, reckoningOf(settings)));
  if (!night || !beyondTheApp(settings.companion.level)) return null;
  return tryCalculate(() => {
    const { maghrib, isha } = dayEvents(date, toCalcSettings(settings));
    const at = new Date(Number(maghrib) + LAST_TEN_NOTICE_MS);
    return at < isha ? { ...night, at } : null;
  });
}

const lastTen = (night: number | null): LastTenNight | null =>
  night !== null && night >= LAST_TEN_FIRST ? { night, odd: night % 2 === 1 } : null;
