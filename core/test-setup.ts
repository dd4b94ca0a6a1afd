import { deviceZoneChanged } from './prayer/civil-date';

/** Takes a test's phone to another time zone. */
export function movePhoneTo(zone: string): void {
  process.env.TZ = zone;
  deviceZoneChanged();
}

// Test files share a process: wherever the last one left its phone, each begins in the same zone.
movePhoneTo('UTC');
