import { clockDiffers, zoneMinutesAt } from '@/core/prayer/civil-date';
import { minutesLabel } from './date-forms';
import type { TextKey } from './en';
import type { I18n } from './i18n';

// The phone shows its own time. Times that stand on another clock say whose it is.

type Saying = TextKey extends infer Key ? (Key extends `clock.${infer Name}` ? Name : never) : never;

/** An instant as the clock of a zone shows it. */
export const timeIn = (i18n: I18n, at: Date, zone: string): string =>
  clockDiffers(zone, at) ? minutesLabel(i18n, Math.floor(zoneMinutesAt(at, zone))) : i18n.time(at);

/** The same, and whose clock that is. */
export const timeToldIn = (i18n: I18n, at: Date, zone: string): string =>
  onClock(i18n, timeIn(i18n, at, zone), zone, at);

/** Times that are written already, or the heading over them, with whose clock they stand on. */
export const onClock = (i18n: I18n, text: string, zone: string, now: Date, as: 'time' | 'heading' = 'time') =>
  otherClock(i18n, zone, now, as, text) || text;

/** Whose clock a zone's times stand on, or "" where the phone shows the same. */
export function otherClock(i18n: I18n, zone: string, now: Date, as: Saying = 'of', text = ''): string {
  if (!clockDiffers(zone, now)) return '';
  return i18n.t(`clock.${as}`, { text, city: cityOf(zone), time: timeIn(i18n, now, zone) });
}

/** Zones go by the name of their largest city: "America/New_York". */
const cityOf = (zone: string) => zone.slice(zone.lastIndexOf('/') + 1).replaceAll('_', ' ');
