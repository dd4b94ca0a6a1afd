import {
  CalculationMethod,
  type CalculationParameters,
  Coordinates,
  HighLatitudeRule,
  Madhab,
  PolarCircleResolution,
  PrayerTimes,
  Rounding,
} from 'adhan';
import { DAY_MS, MINUTE_MS } from '@/core/numbers';
import { addDays, type CivilDate, deviceZoneEpoch, toLocalDate, zoneOffsetMinutes } from './civil-date';
import type { CalcSettings, Method, School } from './terms';

/** The times of one civil date at one place, each on its whole minute and later than the one before. */
export type PrayerDay = {
  readonly date: CivilDate;
  readonly fajr: Date;
  readonly sunrise: Date;
  readonly dhuhr: Date;
  readonly asr: Date;
  readonly maghrib: Date;
  readonly isha: Date;
  /** When the red twilight is gone, or null if it doesn't outlast maghrib's beginning. */
  readonly redTwilight: Date | null;
  /** Sunset, where the method lets maghrib begin later than that. */
  readonly nightStart?: Date;
};

/** All that the times of a day depend on. */
export type DaySettings = Pick<CalcSettings, 'location' | 'method' | 'school' | 'adjustments'>;

type SchoolPolicy = { asrShadow: 1 | 2; maghribDisplayEnd: 'isha' | 'redTwilight' };

export const SCHOOL_POLICY: Record<School, SchoolPolicy> = {
  hanafi: { asrShadow: 2, maghribDisplayEnd: 'isha' },
  shafii: { asrShadow: 1, maghribDisplayEnd: 'redTwilight' },
  maliki: { asrShadow: 1, maghribDisplayEnd: 'redTwilight' },
  hanbali: { asrShadow: 1, maghribDisplayEnd: 'redTwilight' },
};

export class CalcError extends Error {
  override name = 'CalcError';
}

/** Runs `work`. Null if prayer times can't be calculated there. */
export function tryCalculate<Result>(work: () => Result): Result | null {
  try {
    return work();
  } catch (error) {
    if (error instanceof CalcError) return null;
    throw error;
  }
}

export function isShiaMethod(method: Method): boolean {
  return method === 'tehran';
}

const DAYS_KEPT = 8;
const PLACES_KEPT = 8;
const days = new Map<string, PrayerDay>();

/** Returns the same record for the same question, since the last days are cached. */
export function dayEvents(date: CivilDate, calc: DaySettings): PrayerDay {
  const { location, method, school, adjustments } = calc;
  const { lat, lng, zone = '' } = location;
  const key = `${date}|${lat},${lng}|${zone}|${deviceZoneEpoch()}|${method}|${school}|${JSON.stringify(adjustments)}`;
  const kept = days.get(key);
  if (kept) return kept;

  const day = calculate(date, calc);
  days.set(key, day);
  if (days.size > DAYS_KEPT) days.delete(days.keys().next().value as string);
  return day;
}

const DAY_MINUTES = 1440;
const HALF_YEAR_DAYS = 183;
const MINUTES_PER_DEGREE = 4;
/** Nearer to the equator each day has a sunrise, and times of its own. */
const LENDING_LATITUDE = 60;

/** The sun 12 degrees below the horizon, without any corrections. */
const UNCORRECTED = { fajr: 0, sunrise: 0, dhuhr: 0, asr: 0, maghrib: 0, isha: 0 };
const RED_TWILIGHT = {
  ishaAngle: 12,
  ishaInterval: 0,
  adjustments: UNCORRECTED,
  methodAdjustments: UNCORRECTED,
};

/** From here on to the poles the library's recommended rule keeps fajr and isha to a seventh of the night. */
const SHORT_NIGHTS_LATITUDE = 48;
/**
 * For months that would put fajr after dawn, and people would eat into their fast. This rule keeps the method's own
 * dawn, except in the weeks around midsummer.
 */
const DAWN = { highLatitudeRule: HighLatitudeRule.TwilightAngle };

const PUBLISHED: Record<Method, () => CalculationParameters> = {
  isna: CalculationMethod.NorthAmerica,
  mwl: CalculationMethod.MuslimWorldLeague,
  ummalqura: CalculationMethod.UmmAlQura,
  egyptian: CalculationMethod.Egyptian,
  karachi: CalculationMethod.Karachi,
  tehran: CalculationMethod.Tehran,
};

function calculate(date: CivilDate, calc: DaySettings): PrayerDay {
  const { lat, lng } = calc.location;
  if (!(Math.abs(lat) <= 90 && Math.abs(lng) <= 180)) throw new CalcError(`Invalid location: ${lat}, ${lng}`);
  const sunDay = addDays(date, -daysAheadOfSun(date, calc.location));
  const times = timesOnOrNear(sunDay, calc);
  if (!times) throw new CalcError(`Prayer times could not be calculated for ${date} at ${lat}, ${lng}`);
  if (Math.abs(lat) > LENDING_LATITUDE) {
    // Two days may have their times from different ends of a summer without nights.
    const nextFajr = timesOnOrNear(addDays(sunDay, 1), calc)?.fajr;
    if (nextFajr && times.isha >= nextFajr) times.isha = midpoint(times.maghrib, nextFajr);
  }
  return { date, ...times };
}

const timesOnOrNear = (sunDay: CivilDate, calc: DaySettings) =>
  timesOn(sunDay, calc) ?? borrowedTimes(sunDay, calc);

const midpoint = (a: Date, b: Date) =>
  new Date(Math.round((Number(a) + Number(b)) / 2 / MINUTE_MS) * MINUTE_MS);

type Times = { -readonly [Key in keyof Omit<PrayerDay, 'date'>]: PrayerDay[Key] };

/** The times of the day, or of one some days away moved here. Null if one is missing or out of order. */
function timesOn(sunDay: CivilDate, calc: DaySettings, away = 0): Times | null {
  const place = new Coordinates(calc.location.lat, calc.location.lng);
  const day = toLocalDate(addDays(sunDay, away));
  const calculateWith = (changed?: Partial<CalculationParameters>) =>
    new PrayerTimes(place, day, Object.assign(parameters(calc), changed));
  const onThisDay = (time: number | Date) =>
    new Date(Math.round(Number(time) / MINUTE_MS) * MINUTE_MS - away * DAY_MS);

  const main = calculateWith();
  const dawn = Math.abs(calc.location.lat) > SHORT_NIGHTS_LATITUDE ? calculateWith(DAWN) : main;
  const times = {
    fajr: onThisDay(dawn.fajr),
    sunrise: onThisDay(main.sunrise),
    dhuhr: onThisDay(main.dhuhr),
    asr: onThisDay(main.asr),
    maghrib: onThisDay(main.maghrib),
    isha: onThisDay(main.isha),
  };
  const twilightEnd = onThisDay(calculateWith(RED_TWILIGHT).isha);
  const shia = isShiaMethod(calc.method);
  if (main.calculationParameters.ishaInterval > 0) {
    // In the short nights of the far north a fixed interval would outlast the night.
    const midnight = onThisDay((Number(main.sunset) + Number(main.sunrise) + DAY_MS) / 2);
    if (times.isha > midnight) times.isha = midnight;
  } else {
    // Where the sun barely sinks to isha's angle, the library can miss it by half an hour.
    const earliest = new Date(twilightEnd.getTime() + calc.adjustments.isha * MINUTE_MS);
    if (times.isha < earliest) times.isha = earliest;
  }
  if (shia) {
    // An early isha would hold the method's own maghrib back, so isha is moved out of its way.
    times.maghrib = onThisDay(calculateWith({ ishaInterval: DAY_MINUTES }).maghrib);
    if (times.isha <= times.maghrib) times.isha = new Date(times.maghrib.getTime() + MINUTE_MS);
  }
  const order = Object.values(times).map(Number);
  if (!order.every((time, at) => time > (order[at - 1] ?? -Infinity))) return null;

  return {
    ...times,
    redTwilight: twilightEnd > times.maghrib ? twilightEnd : null,
    ...(shia && { nightStart: onThisDay(main.sunset) }),
  };
}

/**
 * Around the poles the sun may not rise or set, or stand too low at noon for asr's shadow. The nearest day that has
 * all its times then lends them. Where isha follows maghrib within minutes, the user's own corrections can put the
 * times out of order: on such days they don't count.
 */
function borrowedTimes(sunDay: CivilDate, calc: DaySettings): Times | null {
  const published = { ...calc, adjustments: UNCORRECTED };
  const without = daysWithoutTimes(calc);
  const day = Date.parse(sunDay) / DAY_MS;
  for (let away = 0; away <= HALF_YEAR_DAYS; away += 1) {
    for (const lender of [away, -away]) {
      if (without.has(day + lender)) continue;
      const uncorrected = timesOn(sunDay, published, lender);
      if (uncorrected) return timesOn(sunDay, calc, lender) ?? uncorrected;
      without.add(day + lender);
    }
  }
  return null;
}

const timeless = new Map<string, Set<number>>();

/**
 * The days, counted from 1970, that are known to lack times of their own. There are many in a row, which the search of
 * each one of them passes: calculated anew, they would hold up a phone for seconds.
 */
function daysWithoutTimes({ location, method, school }: DaySettings): Set<number> {
  const key = `${location.lat},${location.lng}|${method}|${school}`;
  const known = timeless.get(key);
  if (known) return known;

  const none = new Set<number>();
  timeless.set(key, none);
  if (timeless.size > PLACES_KEPT) timeless.delete(timeless.keys().next().value as string);
  return none;
}

function parameters({ location, method, school, adjustments }: DaySettings): CalculationParameters {
  const hanafiAsr = SCHOOL_POLICY[school].asrShadow === 2 && !isShiaMethod(method);
  return Object.assign(PUBLISHED[method](), {
    madhab: hanafiAsr ? Madhab.Hanafi : Madhab.Shafi,
    // The library knows only northern high latitudes. The far south has the same short nights.
    highLatitudeRule: HighLatitudeRule.recommended(new Coordinates(Math.abs(location.lat), location.lng)),
    polarCircleResolution: PolarCircleResolution.Unresolved,
    rounding: Rounding.Nearest,
    adjustments: { sunrise: 0, ...adjustments },
  });
}

/**
 * How many days the place's calendar is ahead of the sun's own count by longitude: one in Samoa, which lies east of
 * the date line and keeps the date of its west; mostly none.
 */
function daysAheadOfSun(date: CivilDate, { lng, zone = '' }: DaySettings['location']): number {
  return Math.round((newYearOffset(date.split('-')[0], zone) - lng * MINUTES_PER_DEGREE) / DAY_MINUTES);
}

const newYearOffsets = new Map<string, number>();

/** One day's clock stands for the whole year, so that no change of clocks moves the count of days. */
function newYearOffset(year: string, zone: string): number {
  const key = `${year}|${zone}|${deviceZoneEpoch()}`;
  let minutes = newYearOffsets.get(key);
  if (minutes === undefined) {
    const newYear = new Date(`${year}-01-01T12:00Z`);
    minutes = zoneOffsetMinutes(zone, newYear) ?? -newYear.getTimezoneOffset();
    newYearOffsets.set(key, minutes);
  }
  return minutes;
}
