import type { Settings } from '@/core/document/document';
import { MASJID_AWAY_KM, MASJID_HOME_KM } from '@/core/document/masjid-terms';
import type { IqamahRule } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { MINUTE_MS } from '@/core/numbers';
import { addDays, type CivilDate, placeDateAt, zoneInstant } from '@/core/prayer/civil-date';
import { type ValidityWindow, validityWindow } from '@/core/prayer/context';
import { dayEvents, isShiaMethod, type PrayerDay } from '@/core/prayer/day';
import { distanceKm } from '@/core/prayer/geo';
import { type CalcSettings, type FardPrayer, METHODS, type PerPrayer, perPrayer } from '@/core/prayer/terms';
import { iqamahRuleOn, masjidZone } from './in-force';

// A masjid's day is its own: a date and minutes on its own clock, and prayers by the sun where it stands. All of this
// is asked of settings in which that masjid is the user's.

export const masjidDateAt = (now: Date, settings: Settings): CivilDate =>
  placeDateAt(now, masjidZone(settings));

/** The rule by which a prayer's iqamah goes at present. */
export const iqamahRuleAt = (now: Date, settings: Settings, prayer: FardPrayer): IqamahRule =>
  iqamahRuleOn(settings, prayer, masjidDateAt(now, settings));

/** The instant at which the masjid's clock shows that minute of the date. */
export const masjidTimeOn = (date: CivilDate, minute: number, settings: Settings): Date =>
  zoneInstant(date, minute, masjidZone(settings));

/** The prayers of a date at the masjid. Null where nobody knows under which sun it stands. */
export function masjidPrayers(date: CivilDate, settings: Settings): PrayerDay | null {
  const calc = masjidCalc(date, settings);
  return calc && dayEvents(date, calc);
}

/** How long each of them lasts for someone who prays there. Null for a masjid that is too far for that. */
export function masjidWindows(date: CivilDate, settings: Settings): PerPrayer<ValidityWindow> | null {
  const calc = isElsewhere(date, settings) ? null : masjidCalc(date, settings);
  if (!calc) return null;
  const [today, tomorrow] = [date, addDays(date, 1)].map((day) => dayEvents(day, calc));
  return perPrayer((prayer) => validityWindow(prayer, today, tomorrow, calc));
}

/** Timetables round, and count from another street of the city. */
const TIMETABLE_SPREAD_MS = 5 * MINUTE_MS;

/**
 * When a prayer begins by the earliest timetable that a masjid nearby may go by. The methods are up to an hour apart
 * on when the night begins and ends. Null for a masjid that is too far to pray there.
 */
export function earliestStart(prayer: FardPrayer, date: CivilDate, settings: Settings): Date | null {
  const calc = isElsewhere(date, settings) ? null : masjidCalc(date, settings);
  if (!calc) return null;
  const methods = isShiaMethod(calc.method) ? [calc.method] : METHODS;
  const adjustments = perPrayer(() => 0);
  const starts = methods.map((method) => Number(dayEvents(date, { ...calc, method, adjustments })[prayer]));
  return new Date(Math.min(...starts) - TIMETABLE_SPREAD_MS);
}

const NOON = 12 * 60;

/** A masjid without a position is taken to be near, unless it keeps another clock. */
function isElsewhere(date: CivilDate, settings: Settings): boolean {
  const { location, masjid } = settings;
  if (masjid.place) return distanceKm(masjid.place, location) > MASJID_AWAY_KM;
  const here = zoneInstant(date, NOON, location.zone ?? '');
  return Number(masjidTimeOn(date, NOON, settings)) !== Number(here);
}

/** Close to the user's place the two share one adhan, to the minute. */
function masjidCalc(date: CivilDate, settings: Settings): CalcSettings | null {
  const calc = toCalcSettings(settings);
  const { place } = settings.masjid;
  if (!place) return isElsewhere(date, settings) ? null : calc;
  if (distanceKm(place, settings.location) <= MASJID_HOME_KM) return calc;
  return { ...calc, location: { lat: place.lat, lng: place.lng, zone: masjidZone(settings) } };
}
