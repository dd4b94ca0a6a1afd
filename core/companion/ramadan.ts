import type { Settings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { masjidTimeOn } from '@/core/masjid/day';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, type CivilDate, todayAt, toLocalDate, zoneInstant } from '@/core/prayer/civil-date';
import { dayEvents, type PrayerDay, tryCalculate } from '@/core/prayer/day';
import type { Reckoning } from '@/core/prayer/hijri';
import { type HijriDate, hijriOf } from '@/core/prayer/hijri';

// Days and times of Ramadan, by the user's place and Hijri calendar.

const RAMADAN = 9;
const NOON = 12 * 60;

/** A day to come with an instant on it: now for today, noon for the others. */
export function dayAhead(now: Date, settings: Settings, days: number) {
  const day = addDays(todayAt(now, settings), days);
  return { day, probe: days === 0 ? now : zoneInstant(day, NOON, settings.location.zone ?? '') };
}

export const hijriOn = (date: CivilDate, reckoning: Reckoning): HijriDate =>
  hijriOf(toLocalDate(date), reckoning);

/** The day of Ramadan, 1 to 30, or null at any other time. */
export function ramadanDayOf(date: CivilDate, reckoning: Reckoning): number | null {
  const { month, day } = hijriOn(date, reckoning);
  return month === RAMADAN ? day : null;
}

export const inRamadan = (instant: Date, settings: Settings): boolean =>
  ramadanDayOf(todayAt(instant, settings), reckoningOf(settings)) !== null;

export function ramadanYearOf(date: CivilDate, reckoning: Reckoning): number | null {
  const { month, year } = hijriOn(date, reckoning);
  return month === RAMADAN ? year : null;
}

/** Days until the next 1 Ramadan, 0 on the day itself. */
export function daysToRamadan(date: CivilDate, reckoning: Reckoning): number {
  let days = 0;
  let hijri = hijriOn(date, reckoning);
  while (hijri.month !== RAMADAN || hijri.day !== 1) {
    // To the 30th, which in a short month is the first of the next one.
    days += Math.max(1, 30 - hijri.day);
    hijri = hijriOn(addDays(date, days), reckoning);
  }
  return days;
}

/** How many days the Hijri month of a date has, 29 or 30. */
export function hijriMonthLength(date: CivilDate, reckoning: Reckoning): number {
  const { day } = hijriOn(date, reckoning);
  return hijriOn(addDays(date, 30 - day), reckoning).day === 30 ? 30 : 29;
}

/** Maghrib of a date, or null if it can't be calculated. */
export const iftarOn = (date: CivilDate, settings: Settings): Date | null =>
  tryCalculate(() => dayEvents(date, toCalcSettings(settings)).maghrib);

/**
 * Taraweeh on the evening of a day, or after its midnight. It is prayed in the nights of Ramadan, which begin on the
 * evening before its first day.
 */
export function taraweehOn({ date, maghrib }: PrayerDay, settings: Settings): Date | null {
  const { taraweeh } = settings.ramadan;
  const tomorrow = addDays(date, 1);
  if (taraweeh === null || ramadanDayOf(tomorrow, reckoningOf(settings)) === null) return null;
  const tonight = masjidTimeOn(date, taraweeh, settings);
  return tonight < maghrib ? masjidTimeOn(tomorrow, taraweeh, settings) : tonight;
}

/** The Ramadan that has fasts ahead: from the iftar of its eve until that of its last day. */
export function comingRamadan(now: Date, settings: Settings): { year: number; eve: boolean } | null {
  const today = todayAt(now, settings);
  const reckoning = reckoningOf(settings);
  const thisYear = ramadanYearOf(today, reckoning);
  const nextYear = ramadanYearOf(addDays(today, 1), reckoning);
  // Calculates iftar only on the two days on which it matters: this runs every minute.
  const iftar = thisYear === nextYear ? null : iftarOn(today, settings);
  const year = iftar !== null && now >= iftar ? nextYear : thisYear;
  return year === null ? null : { year, eve: thisYear === null };
}
