import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, type CivilDate, todayAt, toLocalDate, weekdayOf } from '@/core/prayer/civil-date';
import { fastReason, isFeast } from '@/core/prayer/hijri';
import { daysToMakeUp, keptDays, madeUpOf } from './fast-records';
import { daysToRamadan, hijriOn, ramadanDayOf, ramadanYearOf } from './ramadan';

// Ramadan fasts that the user makes up in other months.

export type MakeUpSummary = {
  kept: number;
  madeUp: number;
  left: number;
  madeUpToday: boolean;
  /** The Ramadans of the days kept for later. */
  years: number[];
  daysToRamadan: number;
  shaban: boolean;
};

/** The fasts left to make up. Null in Ramadan, and when none are left, except on the day of the last one. */
export function fastsToMakeUp(now: Date, settings: Settings, person: PersonRecords): MakeUpSummary | null {
  const reckoning = reckoningOf(settings);
  const today = todayAt(now, settings);
  if (ramadanDayOf(today, reckoning)) return null;

  const kept = keptDays(person, today, reckoning);
  const madeUp = madeUpOf(kept, person.fasts.madeUp);
  const left = kept.length - madeUp;
  const madeUpToday = person.fasts.madeUp.includes(today);
  if (left === 0 && !(madeUpToday && kept.length > 0)) return null;

  const years = kept.flatMap((date) => ramadanYearOf(date, reckoning) ?? []);
  return {
    kept: kept.length,
    madeUp,
    left,
    madeUpToday,
    years: [...new Set(years)],
    daysToRamadan: daysToRamadan(today, reckoning),
    shaban: hijriOn(today, reckoning).month === 8,
  };
}

/** Whether the user can count a fast of that day as made up. */
export function canHaveMadeUp(date: CivilDate, settings: Settings, person: PersonRecords): boolean {
  const reckoning = reckoningOf(settings);
  const hijri = hijriOn(date, reckoning);
  if (ramadanDayOf(date, reckoning) || isFeast(hijri) || person.fasts.madeUp.includes(date)) return false;
  return daysToMakeUp(person, date, reckoning) > 0;
}

/** Mondays, Thursdays and the white days, while there is something to make up. */
export function goodDayToMakeUp(date: CivilDate, settings: Settings, person: PersonRecords): boolean {
  const reckoning = reckoningOf(settings);
  if (fastReason(toLocalDate(date), reckoning, 'all') === null) return false;
  const { day } = hijriOn(date, reckoning);
  const recommended = [1, 4].includes(weekdayOf(date)) || (day >= 13 && day <= 15);
  return recommended && daysToMakeUp(person, addDays(date, -1), reckoning) > 0;
}

/** The dates that the calendar marks as kept for later. */
export function keptRings(
  dates: readonly CivilDate[],
  today: CivilDate,
  settings: Settings,
  person: PersonRecords,
): Set<CivilDate> {
  const kept = new Set(keptDays(person, today, reckoningOf(settings)));
  return new Set(dates.filter((date) => kept.has(date)));
}
