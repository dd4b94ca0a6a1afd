import { deviceZoneName, zoneInstant } from '@/core/prayer/civil-date';
import type { I18n } from './i18n';

/** Friday, March 20, 2026 */
export const LONG_DATE = { weekday: 'long', month: 'long', day: 'numeric', year: 'numeric' } as const;
/** Fri, Mar 20 */
export const SHORT_DATE = { weekday: 'short', month: 'short', day: 'numeric' } as const;
/** Mar 20 */
export const MONTH_DAY = { month: 'short', day: 'numeric' } as const;

/**
 * Formats a minute of the day as a time. The day is one of this year: the phone's engine gives all years today's standard
 * time, but formats each in its own.
 */
export const minutesLabel = (i18n: I18n, minute: number) =>
  i18n.time(zoneInstant(`${new Date().getFullYear()}-01-01`, minute, deviceZoneName()));

/** Whether times are written on a 12-hour clock. */
export const usesAmPm = (i18n: I18n) => !minutesLabel(i18n, 13 * 60).includes('13');
