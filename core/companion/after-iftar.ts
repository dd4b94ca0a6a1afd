import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import { reckoningOf } from '@/core/masjid/reckoning';
import type { CivilDate } from '@/core/prayer/civil-date';
import { countingFasts } from './fast-count';
import { fastDayState } from './fast-records';
import { ramadanDayOf, ramadanYearOf } from './ramadan';

// The notice after iftar that asks how the fast went.

export const AFTER_IFTAR_MINUTES = 10;
export const AFTER_IFTAR_CATEGORY = 'fast';
export const AFTER_IFTAR_ACTIONS = [
  { id: 'fast.ok', opensApp: false },
  { id: 'fast.later', opensApp: true },
] as const;

/** The day of Ramadan to ask about after iftar. Null if the user doesn't count their fasts, or isn't fasting. */
export function afterIftarDay(date: CivilDate, settings: Settings, person: PersonRecords): number | null {
  const reckoning = reckoningOf(settings);
  const year = ramadanYearOf(date, reckoning);
  const asks =
    year !== null && countingFasts(settings, year) && fastDayState(person, date, reckoning) === 'fasting';
  return asks ? ramadanDayOf(date, reckoning) : null;
}
