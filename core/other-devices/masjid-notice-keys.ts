import type { Settings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { masjidMarked } from '@/core/masjid/in-force';
import { FARD } from '@/core/prayer/terms';

// Keys of what the masjid's notices depend on: when a key changes, they are planned again.

/** For the notices before an iqamah. */
export function iqamahPlanKey(settings: Settings): string {
  const { setupComplete, masjid, masjidToday, friday, adhan, followLocation } = settings;
  const { iqamah, changes, listedAdhan, chimeMinutes, place, zone } = masjid;
  const marked = FARD.filter((prayer) => masjidMarked(settings, prayer));
  const times = [iqamah, changes, listedAdhan, marked, friday.sessions, masjidToday];
  const where = [followLocation, place && [place.lat, place.lng], zone];
  const calls = [chimeMinutes, adhan.enabled, adhan.delayMinutes];
  return JSON.stringify([setupComplete, toCalcSettings(settings), times, where, calls]);
}

/** For the notice that asks whether the masjid's times are still right: where they come from, and since when. */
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
