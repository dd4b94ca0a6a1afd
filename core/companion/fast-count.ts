import type { Settings } from '@/core/document/document';
import { reckoningOf } from '@/core/masjid/reckoning';
import { type CivilDate, todayAt } from '@/core/prayer/civil-date';
import { comingRamadan, hijriOn, ramadanYearOf } from './ramadan';

// The app counts the fasts of a Ramadan if the user wants that. It asks every year.

export type FastQuestion = { year: number; eve: boolean };

/** Whether the user counts the fasts of that year's Ramadan. */
export const countingFasts = ({ fasting }: Settings, year: number | null) =>
  fasting.optIn && fasting.askedYear === year;

/** Whether the fasts of the day's Ramadan are counted. */
export function countsOn(day: CivilDate, settings: Settings): boolean {
  const year = ramadanYearOf(day, reckoningOf(settings));
  return year !== null && countingFasts(settings, year);
}

/** The Ramadan for which to ask whether to count fasts, or null. */
export function fastQuestion(now: Date, settings: Settings): FastQuestion | null {
  const ramadan = comingRamadan(now, settings);
  return ramadan?.year === settings.fasting.askedYear ? null : ramadan;
}

/** The Ramadan that the choice in the settings is about. */
export function fastCountYear(now: Date, settings: Settings): number {
  const today = todayAt(now, settings);
  const reckoning = reckoningOf(settings);
  const current = ramadanYearOf(today, reckoning) ?? fastQuestion(now, settings)?.year;
  if (current) return current;
  const { month, year } = hijriOn(today, reckoning);
  const last = month > 9 ? year : year - 1;
  return settings.fasting.askedYear === last ? last : last + 1;
}

export function withFastCount(settings: Settings, optIn: boolean, now: Date): Settings {
  const askedYear = fastCountYear(now, settings);
  return countingFasts(settings, askedYear) === optIn
    ? settings
    : { ...settings, fasting: { optIn, askedYear } };
}
