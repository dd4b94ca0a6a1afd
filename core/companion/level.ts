import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import type { CompanionLevel } from '@/core/document/terms';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, todayAt } from '@/core/prayer/civil-date';
import { comingRamadan, iftarOn, ramadanDayOf } from './ramadan';

// The companion offers one small thing at a time around the prayers. Its level decides how much of it there is.

const LEVEL_ASK_AFTER_DAYS = 7;

export type LevelQuestion = { when: 'ramadan' | 'eve' | 'year'; preselect: CompanionLevel };

/** Whether it is Ramadan, from the iftar of its eve on. */
export function inRamadanSeason(now: Date, settings: Settings): boolean {
  const today = todayAt(now, settings);
  if (ramadanDayOf(today, reckoningOf(settings))) return true;
  if (!ramadanDayOf(addDays(today, 1), reckoningOf(settings))) return false;
  const iftar = iftarOn(today, settings);
  return iftar !== null && now >= iftar;
}

/** The level in force. Until the user has chosen one, the companion is quiet outside Ramadan. */
export function companionLevel(now: Date, settings: Settings): CompanionLevel {
  const { asked, level } = settings.companion;
  return asked || inRamadanSeason(now, settings) ? level : 'quiet';
}

/** Whether the companion may use notifications and widgets too. */
export const beyondTheApp = (level: CompanionLevel) => level !== 'quiet';

export function levelQuestion(now: Date, settings: Settings, person: PersonRecords): LevelQuestion | null {
  const { asked, level } = settings.companion;
  if (asked) return null;
  const ramadan = comingRamadan(now, settings);
  if (ramadan) return { when: ramadan.eve ? 'eve' : 'ramadan', preselect: level };
  const { firstSeen } = person.companion;
  const knowsTheApp =
    firstSeen !== null && addDays(firstSeen, LEVEL_ASK_AFTER_DAYS) <= todayAt(now, settings);
  return knowsTheApp ? { when: 'year', preselect: 'quiet' } : null;
}
