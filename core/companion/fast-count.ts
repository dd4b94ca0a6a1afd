import type { Settings } from '@/core/document/document';
import { reckoningOf } from '@/core/masjid/reckoning';
import { hijriOn, ramadanAhead, ramadanYearOf, todayAt } from './ramadan';

export type FastQuestion = { year: number; eve: boolean };

/** The choice to keep count holds for one Ramadan. */
export const countingFasts = ({ fasting }: Settings, year: number | null) =>
  fasting.optIn && fasting.askedYear === year;

/** Whether to ask if fasts are to be counted. */
export function fastQuestion(now: Date, settings: Settings): FastQuestion | null {
  const ramadan = ramadanAhead(now, settings);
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
  return countingFasts(settings, last) ? last : last + 1;
}

export function withFastCount(settings: Settings, optIn: boolean, now: Date): Settings {
  const askedYear = fastCountYear(now, settings);
  return countingFasts(settings, askedYear) === optIn
    ? settings
    : { ...settings, fasting: { optIn, askedYear } };
}
