import { DAY_MS } from '@/core/numbers';
import { type CivilDate, civilDateAt, dayNumberOf, FRIDAY, placeDateAt, toLocalDate } from './civil-date';
import { type DaySettings, dayEvents } from './day';

// Days are given as instants, of which only the phone's local date counts. The ones made here stand at noon, so that
// no change of clocks moves them to another day.

/** Month 1 is Muharram, 9 Ramadan. */
export type HijriDate = { readonly day: number; readonly month: number; readonly year: number };

/** Days that are counted from `first` on, whatever the calendar says; all three are day numbers. */
export type CountedDays = { from: number; to: number; first: number; month: number; year: number };

/**
 * How the user counts the Hijri days: by how many days the calendar is moved, and which months began on a day of their
 * own.
 */
export type Reckoning = number | { adjustDays: number; counted: CountedDays[] };

export const adjustDaysOf = (reckoning: Reckoning): number =>
  typeof reckoning === 'number' ? reckoning : reckoning.adjustDays;

export type HijriMonthGrid = {
  year: number;
  month: number;
  days: { date: Date; hijri: HijriDate; isToday: boolean }[];
};

const RAMADAN = 9;
const SHAWWAL = 10;
const DHUL_HIJJAH = 12;

const FIXED_DAYS = [
  { id: 'newYear', month: 1, day: 1 },
  { id: 'ashura', month: 1, day: 10 },
  { id: 'ramadan', month: RAMADAN, day: 1 },
  { id: 'eidFitr', month: SHAWWAL, day: 1 },
  { id: 'dhulHijjah', month: DHUL_HIJJAH, day: 1 },
  { id: 'arafah', month: DHUL_HIJJAH, day: 9 },
  { id: 'eidAdha', month: DHUL_HIJJAH, day: 10 },
] as const;

export type HijriEventId = (typeof FIXED_DAYS)[number]['id'] | 'jumuah' | 'monthStart' | 'whiteDays';

export type HijriEvent = {
  id: HijriEventId;
  date: Date;
  /** The last day: the first one again, but for the three white days. */
  end: Date;
  hijri: HijriDate;
  inDays: number;
  /** White days that began before the day asked about. */
  underway: boolean;
};

export type FastReason = 'arafah' | 'ashura' | 'tasua' | 'whiteDays' | 'monday' | 'thursday';

export function localDay(date: Date, days = 0): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days, 12);
}

export function sameDay(one: Date, other: Date): boolean {
  return dayNumberOf(one) === dayNumberOf(other);
}

export function daysBetween(from: Date, to: Date): number {
  return dayNumberOf(to) - dayNumberOf(from);
}

/** The date by the Umm al-Qura calendar, or by arithmetic on a platform without it. */
export function hijriParts(date: Date): HijriDate {
  return hijriOfDay(dayNumberOf(date));
}

/** With an adjustment of +1 each day carries the Hijri date of the day after it: the month began a day earlier. */
export function hijriOf(date: Date, reckoning: Reckoning = 0): HijriDate {
  const number = dayNumberOf(date);
  if (typeof reckoning === 'number') return hijriOfDay(number + reckoning);
  const days = reckoning.counted.find(({ from, to }) => from <= number && number <= to);
  if (!days) return hijriOfDay(number + reckoning.adjustDays);
  return { day: number - days.first + 1, month: days.month, year: days.year };
}

export function hijriMonth(date: Date, offset: number, reckoning: Reckoning = 0): HijriMonthGrid {
  const firstOfMonth = (day: Date) => localDay(day, 1 - hijriOf(day, reckoning).day);
  let first = firstOfMonth(date);
  for (let months = offset; months > 0; months -= 1) first = firstOfMonth(localDay(first, 30));
  for (let months = offset; months < 0; months += 1) first = firstOfMonth(localDay(first, -1));

  const { year, month } = hijriOf(first, reckoning);
  const days: HijriMonthGrid['days'] = [];
  for (let day = first; days.length < 31; day = localDay(day, 1)) {
    const hijri = hijriOf(day, reckoning);
    if (hijri.month !== month) break;
    days.push({ date: day, hijri, isToday: sameDay(day, date) });
  }
  return { year, month, days };
}

export function upcomingEvents(date: Date, reckoning: Reckoning = 0, days = 60, max = 4): HijriEvent[] {
  const events: HijriEvent[] = [];
  let fridaySeen = false;
  for (let inDays = 0; inDays <= days && events.length < max; inDays += 1) {
    const day = localDay(date, inDays);
    const hijri = hijriOf(day, reckoning);
    const add = (id: HijriEventId, end = day) =>
      events.push({ id, date: day, end, hijri, inDays, underway: false });

    if (!fridaySeen && day.getDay() === FRIDAY) {
      fridaySeen = true;
      add('jumuah');
    }
    const fixed = FIXED_DAYS.find((row) => row.month === hijri.month && row.day === hijri.day);
    if (fixed) add(fixed.id);
    else if (hijri.day === 1) add('monthStart');

    if (!isWhiteDay(hijri)) continue;
    if (hijri.day === 13) add('whiteDays', localDay(day, 2));
    else if (inDays === 0) {
      const began = localDay(day, 13 - hijri.day);
      const first = { date: began, end: localDay(began, 2), hijri: { ...hijri, day: 13 } };
      events.push({ id: 'whiteDays', ...first, inDays, underway: true });
    }
  }
  return events.slice(0, max);
}

/** The calendar marks no white days in Ramadan, when all fast, nor around the days of the pilgrimage. */
export function isWhiteDay(hijri: HijriDate): boolean {
  return inMidMonth(hijri) && hijri.month !== RAMADAN && hijri.month !== DHUL_HIJJAH;
}

export function ramadanDay(date: Date, reckoning: Reckoning = 0): number | null {
  const { day, month } = hijriOf(date, reckoning);
  return month === RAMADAN ? day : null;
}

/** The date that stands for the place's current day, also where the phone's calendar shows another. */
export function placeDay(instant: Date, zone: string): Date {
  const date = placeDateAt(instant, zone);
  return date === civilDateAt(instant) ? instant : noonOf(date);
}

/** The day whose Hijri date is shown: for those who count from maghrib, tomorrow's once it has begun. */
export function hijriDisplayDate(instant: Date, settings: DaySettings & { hijriAtMaghrib: boolean }): Date {
  const zone = settings.location.zone ?? '';
  const day = placeDay(instant, zone);
  if (!settings.hijriAtMaghrib) return day;
  try {
    const { maghrib } = dayEvents(placeDateAt(instant, zone), settings);
    return instant >= maghrib ? localDay(day, 1) : day;
  } catch {
    return day; // a place without times has no maghrib to count from
  }
}

/** The Eids, and the three days after the second: nobody fasts on them. */
export const isFeast = ({ day, month }: HijriDate) =>
  (month === SHAWWAL && day === 1) || (month === DHUL_HIJJAH && day >= 10 && day <= 13);

/** Why fasting is recommended on the day, for those who want to be reminded. */
export function fastReason(
  date: Date,
  reckoning: Reckoning,
  mode: 'all' | 'special' | 'off',
): FastReason | null {
  const hijri = hijriOf(date, reckoning);
  const { day, month } = hijri;
  if (mode === 'off' || month === RAMADAN || isFeast(hijri)) return null;
  if (month === DHUL_HIJJAH && day === 9) return 'arafah';
  if (month === 1 && day === 10) return 'ashura';
  if (month === 1 && day === 9) return 'tasua';
  if (inMidMonth(hijri)) return 'whiteDays';
  if (mode === 'special') return null;
  return date.getDay() === 1 ? 'monday' : date.getDay() === 4 ? 'thursday' : null;
}

const inMidMonth = ({ day }: HijriDate) => day >= 13 && day <= 15;

const noonOf = (date: CivilDate) => localDay(toLocalDate(date));

/** Reading the platform's calendar is slow, and some searches go through a year: two readings fill a month. */
const table = new Map<number, HijriDate>();

export function hijriOfDay(dayNumber: number): HijriDate {
  const known = table.get(dayNumber);
  if (known) return known;
  const hijri = readHijri(dayNumber);
  const first = dayNumber - hijri.day + 1;
  const length = readHijri(first + 29).day === 30 ? 30 : 29;
  for (let day = 1; day <= length; day += 1) table.set(first + day - 1, { ...hijri, day });
  return hijri;
}

function readHijri(dayNumber: number): HijriDate {
  ummAlQura ??= buildUmmAlQura();
  return ummAlQura(dayNumber) ?? arithmeticHijri(dayNumber);
}

type HijriReader = (dayNumber: number) => HijriDate | null;
let ummAlQura: HijriReader | undefined;

function buildUmmAlQura(): HijriReader {
  try {
    const format = new Intl.DateTimeFormat('en-u-ca-islamic-umalqura', {
      day: 'numeric',
      month: 'numeric',
      year: 'numeric',
      timeZone: 'UTC',
    });
    const read: HijriReader = (dayNumber) => {
      const parts = format.formatToParts(dayNumber * DAY_MS);
      const part = (type: string) => parseInt(parts.find((each) => each.type === type)?.value ?? '', 10);
      const [day, month, year] = [part('day'), part('month'), part('year')];
      return day && month && year ? { day, month, year } : null;
    };
    // A platform that lacks the calendar may quietly give another one: 1970 began in 1389.
    return read(0)?.year === 1389 ? read : () => null;
  } catch {
    return () => null;
  }
}

const EPOCH_DAY = -492_148; // 16 July 622 of the Julian calendar
const CYCLE_YEARS = 30;
const CYCLE_DAYS = 10_631;

/** Months of 30 and 29 days in turn, and eleven years of each thirty a day longer. */
function arithmeticHijri(dayNumber: number): HijriDate {
  const days = dayNumber - EPOCH_DAY;
  const year = Math.floor((CYCLE_YEARS * days + 10_646) / CYCLE_DAYS);
  const dayOfYear = days - (year - 1) * 354 - Math.floor((3 + 11 * year) / CYCLE_YEARS);
  const month = Math.min(12, Math.floor((2 * dayOfYear) / 59) + 1);
  return { day: dayOfYear - Math.ceil((month - 1) * 29.5) + 1, month, year };
}
