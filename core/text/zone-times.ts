import { clockDiffers, zoneMinutesAt } from '@/core/prayer/civil-date';
import { minutesLabel } from './date-forms';
import type { TextKey } from './en';
import type { I18n } from './i18n';

// Times of another time zone than the phone's are shown with the name of that zone's city.

type Saying = TextKey extends infer Key ? (Key extends `clock.${infer Name}` ? Name : never) : never;

export const formatTimeIn = (i18n: I18n, at: Date, zone: string): string =>
  clockDiffers(zone, at) ? minutesLabel(i18n, Math.floor(zoneMinutesAt(at, zone))) : i18n.time(at);

/** As `formatTimeIn`, followed by the city if the phone shows another time. */
export const formatTimeWithCity = (i18n: I18n, at: Date, zone: string): string =>
  appendCity(i18n, formatTimeIn(i18n, at, zone), zone, at);

/** Adds the city to formatted times, or to the heading over them. */
export const appendCity = (
  i18n: I18n,
  text: string,
  zone: string,
  now: Date,
  as: 'time' | 'heading' = 'time',
) => cityIfOtherTime(i18n, zone, now, as, text) || text;

/** The city whose time it is, in a phrase, or "" if the phone shows the same time. */
export function cityIfOtherTime(i18n: I18n, zone: string, now: Date, as: Saying = 'of', text = ''): string {
  if (!clockDiffers(zone, now)) return '';
  return i18n.t(`clock.${as}`, { text, city: cityOf(zone), time: formatTimeIn(i18n, now, zone) });
}

/** The city in a zone's name, such as "America/New_York". */
const cityOf = (zone: string) => zone.slice(zone.lastIndexOf('/') + 1).replaceAll('_', ' ');
