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

// Dates and times at the masjid: on its own clock, and with the prayer times of its own position. All functions
// expect settings in which that masjid is the user's.

export const masjidDateAt = (now: Date, settings: Settings): CivilDate =>
  placeDateAt(now, masjidZone(settings));

/** The iqamah rule that holds now for a prayer. */
export const iqamahRuleAt = (now: Date, settings: Settings, prayer: FardPrayer): IqamahRule =>
  iqamahRuleOn(settings, prayer, masjidDateAt(now, settings));

/** The instant at which the masjid's clock shows that minute of the date. */
export const masjidTimeOn = (date: CivilDate, minute: number, settings: Settings): Date =>
  zoneInstant(date, minute, masjidZone(settings));

/** The prayer times of a date at the masjid. Null if its position isn't known. */
export function masjidPrayers(date: CivilDate, settings: Settings): PrayerDay | null {
  const calc = masjidCalc(date, settings);
  return calc && dayEvents(date, calc);
}

/** When each prayer begins and ends at the masjid. Null if it is too far away to pray there. */
export function masjidWindows(date: CivilDate, settings: Settings): PerPrayer<ValidityWindow> | null {
  const calc = isElsewhere(date, settings) ? null : masjidCalc(date, settings);
  if (!calc) return null;
  const [today, tomorrow] = [date, addDays(date, 1)].map((day) => dayEvents(day, calc));
  return perPrayer((prayer) => validityWindow(prayer, today, tomorrow, calc));
}

/**
 * Allows for timetables that are rounded, or made for another part of the city. Only a little at sunset, on which all
 * timetables agree: an earlier iqamah was left behind by the longer days, and somebody may break the fast by it.
 */
const timetableSpreadMs = (prayer: FardPrayer) => (prayer === 'maghrib' ? 2 : 5) * MINUTE_MS;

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
  return new Date(Math.min(...starts) - timetableSpreadMs(prayer));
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
