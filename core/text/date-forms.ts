import { clockDiffers, zoneMinutesAt } from '@/core/prayer/civil-date';
import type { I18n } from './i18n';

/** Friday, March 20, 2026 */
export const LONG_DATE = { weekday: 'long', month: 'long', day: 'numeric', year: 'numeric' } as const;
/** Fri, Mar 20 */
export const SHORT_DATE = { weekday: 'short', month: 'short', day: 'numeric' } as const;
/** Mar 20 */
export const MONTH_DAY = { month: 'short', day: 'numeric' } as const;

/** A minute of the day as the phone writes the time. */
export const minutesLabel = (i18n: I18n, minute: number) => i18n.time(new Date(2000, 0, 1, 0, minute));

/** Whether the phone's clock counts to twelve, twice a day. */
export const hasHalves = (i18n: I18n) => !minutesLabel(i18n, 13 * 60).includes('13');

/** An instant as the clock of a zone shows it. */
export const timeIn = (i18n: I18n, at: Date, zone: string) =>
  clockDiffers(zone, at) ? minutesLabel(i18n, Math.floor(zoneMinutesAt(at, zone))) : i18n.time(at);

/** The same with whose clock that is, where the phone shows another time. */
export const timeToldIn = (i18n: I18n, at: Date, zone: string): string =>
  onClock(i18n, timeIn(i18n, at, zone), zone, at);

/** Tells of written times whose clock they stand on, where the phone shows another time. */
export const onClock = ({ t }: I18n, time: string, zone: string, now: Date): string =>
  clockDiffers(zone, now) ? t('clock.timeOf', { time, city: cityOf(zone) }) : time;

/** The same of the heading over such times. */
export const headingOnClock = ({ t }: I18n, heading: string, zone: string, now: Date): string =>
  clockDiffers(zone, now) ? t('clock.heading', { heading, city: cityOf(zone) }) : heading;

/** Whose clock a zone's times stand on, or "" where the phone shows the same. */
export const otherClock = ({ t }: I18n, zone: string, now: Date): string =>
  clockDiffers(zone, now) ? t('clock.of', { city: cityOf(zone) }) : '';

/** The same for a whole page, with the time that it is there; "" where the phone shows the same. */
export const clockNote = (i18n: I18n, zone: string, now: Date): string =>
  clockDiffers(zone, now) ? i18n.t('clock.note', { city: cityOf(zone), time: timeIn(i18n, now, zone) }) : '';

/** Zones go by the name of their largest city: "America/New_York". */
const cityOf = (zone: string) => zone.slice(zone.lastIndexOf('/') + 1).replaceAll('_', ' ');
