import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import { toCalcSettings } from '@/core/document/updaters';
import { masjidMarked, masjidOutOfReach } from '@/core/masjid/in-force';
import { reckoningOf } from '@/core/masjid/reckoning';
import { FARD } from '@/core/prayer/terms';

// Keys of what notices depend on, for a device that plans them only when a key has changed.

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

/** For the notice after iftar. It also depends on the records. */
export const afterIftarPlanKey = (settings: Settings) => timesKey('fast', settings, settings.fasting);
export const afterIftarRecordsKey = ({ fasts }: PersonRecords) =>
  JSON.stringify([fasts.keptForLater, fasts.daysOffSince]);

/** For the countdown to iftar. */
export const iftarCountdownPlanKey = (settings: Settings) =>
  timesKey('iftar', settings, settings.companion, settings.fasting);
export const iftarCountdownRecordsKey = ({ fasts }: PersonRecords) => JSON.stringify([fasts.daysOffSince]);

/** For the notices on the last ten nights of Ramadan. */
export const lastTenPlanKey = (settings: Settings) => timesKey('night', settings, settings.companion);

/** For the notices of the Eid prayers. */
export function eidPlanKey(settings: Settings): string {
  const { setupComplete, hijriAdjustDays, masjid, masjidToday, friday, location } = settings;
  const reachable = masjidOutOfReach(settings) === null;
  const when = [hijriAdjustDays, location.zone, masjid.zone, masjid.eidPrayer, masjid.eid, masjidToday];
  return JSON.stringify([setupComplete, reachable, friday.masjid, ...when]);
}

/** For the reminders of reading plans. */
export function planNoticeKey(settings: Settings): string {
  const { plans, readings, reading } = settings.quran;
  const names = readings.map(({ id, name }) => [id, name]);
  return JSON.stringify([settings.setupComplete, toCalcSettings(settings), plans, names, reading]);
}

function timesKey(name: string, settings: Settings, ...more: unknown[]): string {
  const { setupComplete, location, method, school, adjustments } = settings;
  const times = [location, method, school, adjustments, reckoningOf(settings)];
  return JSON.stringify([name, setupComplete, ...times, ...more]);
}
