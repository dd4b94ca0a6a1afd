import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import { reckoningOf } from '@/core/masjid/reckoning';
import { MINUTE_MS } from '@/core/numbers';
import type { CivilDate } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { isFastPaused, isPausedOn } from './fast-records';
import { companionLevel } from './level';
import { iftarOn, inRamadan, ramadanDayOf } from './ramadan';

// The words before eating, and the countdown to iftar.

const IFTAR_LINE_BEFORE_MIN = 5;
const IFTAR_LINE_AFTER_MIN = 15;
const IFTAR_COUNTDOWN_MINUTES = 60;
export type IftarCountdown = { day: CivilDate; ramadanDay: number; from: Date; iftar: Date; until: Date };

/** When the words before eating show: some minutes around iftar. */
export const iftarLineWindow = ({ maghrib }: { maghrib: Date }) => ({
  from: minutesAfter(maghrib, -IFTAR_LINE_BEFORE_MIN),
  to: minutesAfter(maghrib, IFTAR_LINE_AFTER_MIN),
});

export function iftarLineAt(
  { at, today }: PrayerContext,
  settings: Settings,
  person?: PersonRecords,
): boolean {
  const { from, to } = iftarLineWindow(today);
  if (at < from || at >= to || !inRamadan(at, settings)) return false;
  return !person || !isFastPaused(at, settings, person);
}

export function iftarCountdownOn(
  date: CivilDate,
  settings: Settings,
  person: PersonRecords,
): IftarCountdown | null {
  const ramadanDay = ramadanDayOf(date, reckoningOf(settings));
  if (!settings.setupComplete || !ramadanDay) return null;
  const iftar = iftarOn(date, settings);
  if (!iftar) return null;
  const from = minutesAfter(iftar, -IFTAR_COUNTDOWN_MINUTES);
  const wanted = companionLevel(from, settings) === 'full';
  if (!wanted || isPausedOn(date, settings, person)) return null;
  return { day: date, ramadanDay, from, iftar, until: iftarLineWindow({ maghrib: iftar }).to };
}

export const minutesAfter = (instant: Date, minutes: number) =>
  new Date(Number(instant) + minutes * MINUTE_MS);
