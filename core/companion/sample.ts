import { defaultSettings, type Settings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { MINUTE_MS } from '@/core/numbers';
import { type CivilDate, zoneInstant } from '@/core/prayer/civil-date';
import { computePrayerContext } from '@/core/prayer/context';
import { dayEvents } from '@/core/prayer/day';

// A place and its clock for the tests of this folder.

const zone = 'America/Chicago';

export const inChicago = (fields: Partial<Settings> = {}): Settings => {
  const settings = defaultSettings();
  return { ...settings, setupComplete: true, location: { ...settings.location, zone }, ...fields };
};

export const at = (date: CivilDate, hour: number, minute = 0) => zoneInstant(date, hour * 60 + minute, zone);

/** So many minutes after an event of the day. */
export const from = (
  date: CivilDate,
  event: 'fajr' | 'sunrise' | 'dhuhr' | 'asr' | 'maghrib' | 'isha',
  minutes = 0,
) => new Date(Number(dayEvents(date, toCalcSettings(inChicago()))[event]) + minutes * MINUTE_MS);

export const contextAt = (instant: Date, settings = inChicago()) =>
  computePrayerContext(instant, toCalcSettings(settings));
