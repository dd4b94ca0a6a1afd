import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, type CivilDate, todayAt } from '@/core/prayer/civil-date';
import type { Reckoning } from '@/core/prayer/hijri';
import { countsOn } from './fast-count';
import { hijriMonthLength, hijriOn, ramadanDayOf } from './ramadan';

// The user's record of fasts to make up later. Velmo never asks why they weren't kept.

export type FastDayState = 'daysOff' | 'keptForLater' | 'fasting';
/** Days off from fasting. They last to the end of Ramadan unless the user ends them. */
export type DaysOffSpan = { from: CivilDate; to: CivilDate };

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

/** Whether the user has days off now. The app then speaks of neither iftar nor suhoor. */
export const isFastPaused = (now: Date, settings: Settings, person: PersonRecords) =>
  isPausedOn(todayAt(now, settings), settings, person);

/** Only while fasts are counted: else nothing in the app could end the pause. */
export const isPausedOn = (date: CivilDate, settings: Settings, person: PersonRecords) =>
  countsOn(date, settings) && inDaysOff(person, date, reckoningOf(settings));

export function fastDayState(person: PersonRecords, date: CivilDate, reckoning: Reckoning): FastDayState {
  if (inDaysOff(person, date, reckoning)) return 'daysOff';
  return person.fasts.keptForLater.includes(date) ? 'keptForLater' : 'fasting';
}

/** The days to make up. Days off that still go on count up to today. */
export const keptDays = (person: PersonRecords, today: CivilDate, reckoning: Reckoning): CivilDate[] =>
  inOrder([...person.fasts.keptForLater, ...daysOffUntil(person, today, reckoning)]);

/** How many of the kept days are made up, each by a later fast. One fast too many doesn't count for the next year. */
export const madeUpOf = (kept: readonly CivilDate[], madeUp: readonly CivilDate[]): number =>
  madeUp.reduce((done, fast) => (kept.filter((day) => day < fast).length > done ? done + 1 : done), 0);

export function daysToMakeUp(person: PersonRecords, today: CivilDate, reckoning: Reckoning): number {
  const kept = keptDays(person, today, reckoning);
  return kept.length - madeUpOf(kept, person.fasts.madeUp);
}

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

/** Begins days off. If some go on already, they keep their own first day. */
export function withDaysOff(person: PersonRecords, date: CivilDate, reckoning: Reckoning): PersonRecords {
  if (!ramadanDayOf(date, reckoning)) return person;
  const closed = withEndedDaysOffClosed(person, date, reckoning);
  return closed.fasts.daysOffSince ? closed : withFasts(closed, { daysOffSince: date });
}

/** Turns days off into single days kept for later once their Ramadan is over. */
export function withEndedDaysOffClosed(person: PersonRecords, today: CivilDate, reckoning: Reckoning) {
  const { daysOffSince } = person.fasts;
  // A calendar moved by mistake may put the days off outside of Ramadan for a moment.
  const last = daysOffSpan(person, reckoning)?.to ?? daysOffSince;
  if (!last || last >= today) return person;
  return withDaysOffClosed(person, daysOffUntil(person, today, reckoning));
}

/**
 * Ends days off once their Ramadan is over. Until then keeps the first of them also as a single day: when the calendar is
 * moved for an Eid that comes a day later, 1 Ramadan falls out of the month.
 */
export function withDaysOffMaintained(person: PersonRecords, until: CivilDate, reckoning: Reckoning) {
  const closed = withEndedDaysOffClosed(person, until, reckoning);
  const first = closed.fasts.daysOffSince;
  const keepsFirst = first !== null && first <= until && ramadanDayOf(first, reckoning) !== null;
  return keepsFirst ? withKeptForLater(closed, first) : closed;
}

/** Ends the days off: today is fasted again. */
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

/** Keeps one day for later, also if days off began on it. */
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

/** The Ramadan days among the days off, up to a date. */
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
