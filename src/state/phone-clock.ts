import { deviceTimeZone, deviceZoneChanged, zoneNameOf } from '@/core/prayer/civil-date';
import { uses24HourClock } from '@/src/platform/device-clock';

export const readPhoneHour12 = (): boolean => phoneHour12(uses24HourClock(), localeHourCycle());

/** The phone's own setting decides, else its language. */
export const phoneHour12 = (uses24Hours: boolean | null, hourCycle?: string): boolean =>
  !(uses24Hours ?? (hourCycle === 'h23' || hourCycle === 'h24'));

/** Names the phone's zone and its offset at that instant, so it also changes with summer time. */
export const readZone = (at = new Date()): string => `${deviceTimeZone()}|${at.getTimezoneOffset()}`;

let lastZone: string | null = null;
let resetDates = () => false;

/** Start-up hands in what makes the script engine's dates follow the phone; true when they do. */
export function setDateZoneReset(reset: () => boolean): void {
  resetDates = reset;
}

/** As `readZone`. Whoever asks first after a change has everything that depends on the zone begin anew. */
export function phoneZone(at = new Date()): string {
  let zone = readZone(at);
  if (lastZone !== null && zone !== lastZone) {
    if (resetDates()) zone = readZone(at);
    deviceZoneChanged();
  }
  lastZone = zone;
  return zone;
}

/** The zone's name alone, or "". */
export const phoneZoneName = (at = new Date()): string => zoneNameOf(phoneZone(at).replace(/\|[^|]*$/, ''));

function localeHourCycle(): string | undefined {
  try {
    return new Intl.DateTimeFormat(undefined, { hour: 'numeric' }).resolvedOptions().hourCycle;
  } catch {
    return undefined;
  }
}
