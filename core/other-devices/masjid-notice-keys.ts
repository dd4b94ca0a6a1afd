import type { Settings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { masjidMarked } from '@/core/masjid/in-force';
import { FARD } from '@/core/prayer/terms';

// What the notices of the masjid depend on: they are planned anew when it changes.

/** Of the notices before an iqamah. */
export function iqamahPlanKey(settings: Settings): string {
  const { setupComplete, masjid, masjidToday, friday, adhan, followLocation } = settings;
  const { iqamah, changes, listedAdhan, chimeMinutes, place, zone } = masjid;
  const marked = FARD.filter((prayer) => masjidMarked(settings, prayer));
  const times = [iqamah, changes, listedAdhan, marked, friday.sessions, masjidToday];
  const where = [followLocation, place && [place.lat, place.lng], zone];
  const calls = [chimeMinutes, adhan.enabled, adhan.delayMinutes];
  return JSON.stringify([setupComplete, toCalcSettings(settings), times, where, calls]);
}

/** Of the question whether the masjid's times are still right: how they came to be known, and since when. */
export function stillRightInputs({ setupComplete, masjid, location, hijriAdjustDays }: Settings) {
  const { source, marks = {}, added, iqamah } = masjid;
  return {
    setup: setupComplete,
    imported: source !== null,
    since: Object.fromEntries(Object.entries(marks).map(([part, mark]) => [part, mark?.since])),
    addedAt: added?.at ?? null,
    typed: source ? [] : FARD.filter((prayer) => iqamah[prayer].mode !== 'off'),
    location,
    hijriAdjustDays,
  };
}

export const stillRightPlanKey = (settings: Settings): string => JSON.stringify(stillRightInputs(settings));
