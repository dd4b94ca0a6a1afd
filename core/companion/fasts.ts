import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, type CivilDate, toLocalDate, weekdayOf } from '@/core/prayer/civil-date';
import type { Reckoning } from '@/core/prayer/hijri';
import { fastReason, isFeast } from '@/core/prayer/hijri';
import {
  daysToRamadan,
  hijriMonthLength,
  hijriOn,
  ramadanAhead,
  ramadanDayOf,
  ramadanYearOf,
  timesKey,
  todayAt,
} from './ramadan';
import { eidOn } from './season';

// Who opts in keeps count of the Ramadan fasts to be made up later. Velmo never asks why they weren't kept.

export const AFTER_IFTAR_MINUTES = 10;
export const AFTER_IFTAR_CATEGORY = 'fast';
export const AFTER_IFTAR_ACTIONS = [
  { id: 'fast.ok', opensApp: false },
  { id: 'fast.later', opensApp: true },
] as const;

export type FastDayState = 'daysOff' | 'keptForLater' | 'fasting';
export type FastQuestion = { year: number; eve: boolean };
/** A stretch of days without fasting. It runs to the end of its Ramadan unless the person ends it. */
export type DaysOffSpan = { from: CivilDate; to: CivilDate };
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

/** The choice to keep count holds for one Ramadan. */
export const countingFasts = ({ fasting }: Settings, year: number | null) =>
  fasting.optIn && fasting.askedYear === year;

/** Whether to ask if fasts are to be counted. */
export function fastQuestion(now: Date, settings: Settings): FastQuestion | null {
  const ramadan = ramadanAhead(now, settings);
  return ramadan?.year === settings.fasting.askedYear ? null : ramadan;
}

/** The Ramadan that the choice in the settings is about. */
export function fastCountYear(now: Date, settings: Settings): number {
  const today = todayAt(now, settings);
  const reckoning = reckoningOf(settings);
  const current = ramadanYearOf(today, reckoning) ?? fastQuestion(now, settings)?.year;
  if (current) return current;
  const { month, year } = hijriOn(today, reckoning);
  const last = month > 9 ? year : year - 1;
  return countingFasts(settings, last) ? last : last + 1;
}

export function withFastCount(settings: Settings, optIn: boolean, now: Date): Settings {
  const askedYear = fastCountYear(now, settings);
  return countingFasts(settings, askedYear) === optIn
    ? settings
    : { ...settings, fasting: { optIn, askedYear } };
}

export function daysOffSpan({ fasts }: PersonRecords, reckoning: Reckoning): DaysOffSpan | null {
  const from = fasts.daysOffSince;
  if (!from) return null;
  // The calendar may have been adjusted since, and Ramadan begin a little later.
  const first = [0, 1, 2, 3].map((days) => addDays(from, days)).find((date) => ramadanDayOf(date, reckoning));
  if (!first) return null;
  const daysLeft = hijriMonthLength(first, reckoning) - hijriOn(first, reckoning).day;
  return { from, to: addDays(first, daysLeft) };
}

export function inDaysOff(person: PersonRecords, date: CivilDate, reckoning: Reckoning): boolean {
  const span = daysOffSpan(person, reckoning);
  return span !== null && span.from <= date && date <= span.to;
}

/** Whether the user has a few days off at an instant. Nothing then speaks of iftar or suhoor. */
export const isFastPaused = (now: Date, settings: Settings, person: PersonRecords) =>
  inDaysOff(person, todayAt(now, settings), reckoningOf(settings));

export function fastDayState(person: PersonRecords, date: CivilDate, reckoning: Reckoning): FastDayState {
  if (inDaysOff(person, date, reckoning)) return 'daysOff';
  return person.fasts.keptForLater.includes(date) ? 'keptForLater' : 'fasting';
}

/** The days to be made up, those of an open stretch up to today. */
export const keptDays = (person: PersonRecords, today: CivilDate, reckoning: Reckoning): CivilDate[] =>
  inOrder([...person.fasts.keptForLater, ...daysOffUntil(person, today, reckoning)]);

export const daysToMakeUp = (person: PersonRecords, today: CivilDate, reckoning: Reckoning) =>
  Math.max(0, keptDays(person, today, reckoning).length - person.fasts.madeUp.length);

export const withKeptForLater = (person: PersonRecords, date: CivilDate) =>
  person.fasts.keptForLater.includes(date) ? person : withKept(person, [date]);

export const withFastedOn = (person: PersonRecords, date: CivilDate) =>
  person.fasts.keptForLater.includes(date) ? withKept(person, [], date) : person;

export const withMadeUp = (person: PersonRecords, date: CivilDate) =>
  person.fasts.madeUp.includes(date)
    ? person
    : withFasts(person, { madeUp: inOrder([...person.fasts.madeUp, date]) });

export const withoutMadeUp = (person: PersonRecords, date: CivilDate) =>
  person.fasts.madeUp.includes(date)
    ? withFasts(person, { madeUp: person.fasts.madeUp.filter((each) => each !== date) })
    : person;

/** Begins a stretch of days off. One that is open already goes on from its own start. */
export function withDaysOff(person: PersonRecords, date: CivilDate, reckoning: Reckoning): PersonRecords {
  if (!ramadanDayOf(date, reckoning)) return person;
  const closed = withEndedDaysOffClosed(person, date, reckoning);
  return closed.fasts.daysOffSince ? closed : withFasts(closed, { daysOffSince: date });
}

/** Once its Ramadan is over, a stretch becomes single days kept for later. */
export function withEndedDaysOffClosed(person: PersonRecords, today: CivilDate, reckoning: Reckoning) {
  const span = daysOffSpan(person, reckoning);
  if (!person.fasts.daysOffSince || (span && span.to >= today)) return person;
  return withDaysOffClosed(person, daysOffUntil(person, today, reckoning));
}

/** Ends a stretch: today is fasted again. */
export function withFastingAgain(
  person: PersonRecords,
  today: CivilDate,
  reckoning: Reckoning,
): PersonRecords {
  if (!person.fasts.daysOffSince) return person;
  const before = daysOffUntil(person, addDays(today, -1), reckoning);
  const fasted = inDaysOff(person, today, reckoning) ? today : undefined;
  return withDaysOffClosed(person, before, fasted);
}

/** Keeps one day for later, whether or not a stretch was to begin on it. */
export function withJustToday(person: PersonRecords, date: CivilDate, reckoning: Reckoning): PersonRecords {
  if (!ramadanDayOf(date, reckoning)) return person;
  return person.fasts.daysOffSince === date
    ? withDaysOffClosed(person, [date])
    : withKeptForLater(person, date);
}

export function withFastingToday(
  person: PersonRecords,
  date: CivilDate,
  reckoning: Reckoning,
): PersonRecords {
  if (person.fasts.daysOffSince === date) return withDaysOffClosed(person, [], date);
  return inDaysOff(person, date, reckoning)
    ? withFastingAgain(person, date, reckoning)
    : withFastedOn(person, date);
}

/** What is left to make up, outside Ramadan; on the day of the last one it shows as done. */
export function fastsToMakeUp(now: Date, settings: Settings, person: PersonRecords): MakeUpSummary | null {
  const reckoning = reckoningOf(settings);
  const today = todayAt(now, settings);
  if (ramadanDayOf(today, reckoning)) return null;

  const kept = keptDays(person, today, reckoning);
  const madeUp = Math.min(kept.length, person.fasts.madeUp.length);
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

/** Whether a fast of that day can have been one to make up, and isn't counted yet. */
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

/** Those of the dates that the calendar marks as kept for later. */
export function keptRings(
  dates: readonly CivilDate[],
  today: CivilDate,
  settings: Settings,
  person: PersonRecords,
): Set<CivilDate> {
  const kept = new Set(keptDays(person, today, reckoningOf(settings)));
  return new Set(dates.filter((date) => kept.has(date) && ramadanDayOf(date, reckoningOf(settings))));
}

/** The day of Ramadan on which to ask after iftar how the fast went, for those who keep count and fast. */
export function afterIftarDay(date: CivilDate, settings: Settings, person: PersonRecords): number | null {
  const reckoning = reckoningOf(settings);
  const year = ramadanYearOf(date, reckoning);
  const asks =
    year !== null && countingFasts(settings, year) && fastDayState(person, date, reckoning) === 'fasting';
  return asks ? ramadanDayOf(date, reckoning) : null;
}

export const afterIftarPlanKey = (settings: Settings) => timesKey('fast', settings, settings.fasting);
export const afterIftarRecordsKey = ({ fasts }: PersonRecords) =>
  JSON.stringify([fasts.keptForLater, fasts.daysOffSince]);

/** The Hijri year whose greeting shows on Eid al-Fitr, to those who counted their fasts. */
export function eidCardYear(now: Date, settings: Settings, person: PersonRecords): number | null {
  const eid = eidOn(now, settings);
  if (eid?.occasion !== 'fitr' || !countingFasts(settings, eid.year)) return null;
  return person.companion.eidSeen.includes(eid.year) ? null : eid.year;
}

export function withEidSeen(person: PersonRecords, year: number): PersonRecords {
  const { companion } = person;
  if (companion.eidSeen.includes(year)) return person;
  const eidSeen = [...companion.eidSeen, year].sort((a, b) => a - b);
  return { ...person, companion: { ...companion, eidSeen } };
}

/** The Ramadan days of the stretch up to a date. */
function daysOffUntil(person: PersonRecords, until: CivilDate, reckoning: Reckoning): CivilDate[] {
  const span = daysOffSpan(person, reckoning);
  const days: CivilDate[] = [];
  if (!span) return days;
  for (let date = span.from; date <= span.to && date <= until; date = addDays(date, 1)) {
    if (ramadanDayOf(date, reckoning)) days.push(date);
  }
  return days;
}

const withFasts = (person: PersonRecords, fasts: Partial<PersonRecords['fasts']>): PersonRecords => ({
  ...person,
  fasts: { ...person.fasts, ...fasts },
});

const withKept = (person: PersonRecords, added: readonly CivilDate[], fasted?: CivilDate) =>
  withFasts(person, {
    keptForLater: inOrder([...person.fasts.keptForLater, ...added]).filter((date) => date !== fasted),
  });

const withDaysOffClosed = (person: PersonRecords, kept: readonly CivilDate[], fasted?: CivilDate) =>
  withFasts(withKept(person, kept, fasted), { daysOffSince: null });

const inOrder = (dates: readonly CivilDate[]): CivilDate[] => [...new Set(dates)].sort();
