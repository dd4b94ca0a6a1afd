import type { Settings } from '@/core/document/document';
import { type PersonRecords, SHAWWAL_DAYS } from '@/core/document/records';
import { reckoningOf } from '@/core/masjid/reckoning';
import type { CivilDate } from '@/core/prayer/civil-date';
import { todayAt } from '@/core/prayer/civil-date';
import { daysToMakeUp, withoutMadeUp } from './fast-records';
import { hijriMonthLength, hijriOn } from './ramadan';

// The six fasts of Shawwal, which the app counts if the user wants that.

const SHAWWAL = 10;

export type ShawwalCount = { year: number; done: number; fastedToday: boolean; daysLeft: number };

/** Whether the user counts the six fasts of that year. */
export const countingShawwal = ({ shawwal }: Settings, year: number) =>
  shawwal.optIn && shawwal.askedYear === year;

/** The year for which to ask whether to count the six fasts, while all of them can still be kept. Else null. */
export function shawwalQuestion(now: Date, settings: Settings): { year: number } | null {
  const shawwal = shawwalOn(todayAt(now, settings), settings);
  if (!shawwal || shawwal.year === settings.shawwal.askedYear) return null;
  return shawwal.daysLeft + 1 >= SHAWWAL_DAYS ? { year: shawwal.year } : null;
}

export function shawwalCount(now: Date, settings: Settings, person: PersonRecords): ShawwalCount | null {
  const today = todayAt(now, settings);
  const shawwal = shawwalOn(today, settings);
  if (!shawwal || !countingShawwal(settings, shawwal.year)) return null;
  const days = daysOf(person, shawwal.year);
  return { ...shawwal, done: days.length, fastedToday: days.includes(today) };
}

export function withShawwalFast(person: PersonRecords, date: CivilDate, settings: Settings): PersonRecords {
  const year = shawwalOn(date, settings)?.year;
  if (year === undefined) return person;
  const days = daysOf(person, year);
  if (days.includes(date) || days.length >= SHAWWAL_DAYS) return person;
  return { ...person, shawwal: { ...person.shawwal, year, days: [...days, date].sort() } };
}

export function withoutShawwalFast(person: PersonRecords, date: CivilDate): PersonRecords {
  const { shawwal } = person;
  if (!shawwal.days.includes(date)) return person;
  return { ...person, shawwal: { ...shawwal, days: shawwal.days.filter((day) => day !== date) } };
}

/** Takes back what the fast of a day was marked as: one of the six, or else one that was made up. */
export function withoutFastOn(person: PersonRecords, date: CivilDate): PersonRecords {
  const without = withoutShawwalFast(person, date);
  return without === person ? withoutMadeUp(person, date) : without;
}

/**
 * What the fast of a day counts as. "ask" if the user still owes Ramadan fasts as well, null if it can't be counted.
 */
export function fastedTodayIs(
  now: Date,
  settings: Settings,
  person: PersonRecords,
  day = todayAt(now, settings),
): 'ask' | 'six' | null {
  const year = shawwalOn(day, settings)?.year;
  if (year === undefined || !countingShawwal(settings, year)) return null;
  const days = daysOf(person, year);
  const isMarked = days.includes(day) || person.fasts.madeUp.includes(day);
  if (isMarked || days.length >= SHAWWAL_DAYS) return null;
  return daysToMakeUp(person, day, reckoningOf(settings)) > 0 ? 'ask' : 'six';
}

/** The days after Eid, on which a fast can be one of the six. */
function shawwalOn(date: CivilDate, settings: Settings) {
  const reckoning = reckoningOf(settings);
  const { day, month, year } = hijriOn(date, reckoning);
  if (month !== SHAWWAL || day < 2) return null;
  return { year, daysLeft: hijriMonthLength(date, reckoning) - day };
}

/** The days marked in a year; those of another year no longer count. */
const daysOf = ({ shawwal }: PersonRecords, year: number) => (shawwal.year === year ? shawwal.days : []);
