import type { PhoneClock } from '@/core/places/travel';
import {
  deviceTimeZone,
  deviceZoneChanged,
  deviceZoneName,
  zoneNameOf,
  zoneOffsetMinutes,
} from '@/core/prayer/civil-date';
import { uses24HourClock } from '@/src/platform/device-clock';

export const readPhoneHour12 = (): boolean => phoneHour12(uses24HourClock(), localeHourCycle());

/** The phone's setting, else what is usual in its language. */
export const phoneHour12 = (uses24Hours: boolean | null, hourCycle?: string): boolean =>
  !(uses24Hours ?? (hourCycle === 'h23' || hourCycle === 'h24'));

/** The phone's zone with its offset, which also changes with summer time: "Europe/Paris|-60". */
export const readZone = (at = new Date()): string => `${deviceTimeZone()}|${at.getTimezoneOffset()}`;

let lastZone: string | null = null;
let resetDates = () => false;

/** Sets the function that makes JavaScript's dates follow the phone's zone. It returns true if they do. */
export function setDateZoneReset(reset: () => boolean): void {
  resetDates = reset;
}

/** As `readZone`, but after a change of zone also resets everything that depends on it. */
export function phoneZone(at = new Date()): string {
  let zone = readZone(at);
  if (lastZone !== null && zone !== lastZone) {
    if (resetDates()) zone = readZone(at);
    deviceZoneChanged();
  }
  lastZone = zone;
  return zone;
}

/** Without the offset, or "". */
export const phoneZoneName = (at = new Date()): string => zoneNameOf(phoneZone(at).replace(/\|[^|]*$/, ''));

export function phoneClock(now: Date): PhoneClock {
  const zone = deviceZoneName();
  return { zone, offsetMinutes: zoneOffsetMinutes(zone, now) ?? -now.getTimezoneOffset() };
}

function localeHourCycle(): string | undefined {
  try {
    return new Intl.DateTimeFormat(undefined, { hour: 'numeric' }).resolvedOptions().hourCycle;
  } catch {
    return undefined;
  }
}
