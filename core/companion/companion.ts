import type { Settings } from '@/core/document/document';
import {
  type DeviceRecords,
  type PersonRecords,
  putAway,
  TASBIH_RINGS,
  tasbihFor,
  type WindowKey,
  windowKeyAt,
} from '@/core/document/records';
import type { CompanionLevel } from '@/core/document/terms';
import { reckoningOf } from '@/core/masjid/reckoning';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@/core/numbers';
import { addDays, type CivilDate, placeDateAt } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import type { FardPrayer } from '@/core/prayer/terms';
import { COMPANION, type Thought } from './content';
import { inDaysOff, isFastPaused } from './fasts';
import { iftarOn, inRamadan, ramadanAhead, ramadanDayOf, timesKey, todayAt } from './ramadan';

// One small thing at a time around the prayers. The level decides how much of it there is.

const LEVEL_ASK_AFTER_DAYS = 7;
const TASBIH_MINUTES = 45;
const IFTAR_LINE_BEFORE_MIN = 5;
const IFTAR_LINE_AFTER_MIN = 15;
const IFTAR_COUNTDOWN_MINUTES = 60;
/** In the first hour after sunrise the question is still the morning's. */
const MORNING_HEADING_MS = HOUR_MS;

export type LevelQuestion = { when: 'ramadan' | 'eve' | 'year'; preselect: CompanionLevel };
export type InvitationKind = 'question' | 'verse' | 'deed' | 'tenVerses';
export type Invitation = {
  kind: InvitationKind;
  window: WindowKey;
  thought: Thought | null;
  heading: boolean;
};
export type TasbihState = {
  window: WindowKey;
  prayer: FardPrayer;
  counts: readonly number[];
  of: readonly number[];
};
export type IftarCountdown = { day: CivilDate; ramadanDay: number; from: Date; iftar: Date; until: Date };

/** Ramadan, from the iftar of its eve on. */
export function inRamadanSeason(now: Date, settings: Settings): boolean {
  const today = todayAt(now, settings);
  if (ramadanDayOf(today, reckoningOf(settings))) return true;
  if (!ramadanDayOf(addDays(today, 1), reckoningOf(settings))) return false;
  const iftar = iftarOn(today, settings);
  return iftar !== null && now >= iftar;
}

/** The level in force: until someone has chosen, the companion speaks up in Ramadan only. */
export function companionLevel(now: Date, settings: Settings): CompanionLevel {
  const { asked, level } = settings.companion;
  return asked || inRamadanSeason(now, settings) ? level : 'quiet';
}

/** Whether notices and widgets may speak too. */
export const beyondTheApp = (level: CompanionLevel) => level !== 'quiet';

export function levelQuestion(now: Date, settings: Settings, person: PersonRecords): LevelQuestion | null {
  const { asked, level } = settings.companion;
  if (asked) return null;
  const ramadan = ramadanAhead(now, settings);
  if (ramadan) return { when: ramadan.eve ? 'eve' : 'ramadan', preselect: level };
  const { firstSeen } = person.companion;
  const knowsTheApp =
    firstSeen !== null && addDays(firstSeen, LEVEL_ASK_AFTER_DAYS) <= todayAt(now, settings);
  return knowsTheApp ? { when: 'year', preselect: 'quiet' } : null;
}

/** Every date has its thought, the same on every phone. */
export function thoughtOfDay(date: CivilDate): Thought {
  const { thoughts } = COMPANION;
  const day = Date.parse(date) / DAY_MS;
  return thoughts[((day % thoughts.length) + thoughts.length) % thoughts.length];
}

const INVITATIONS: Partial<Record<FardPrayer, { kind: InvitationKind; level?: CompanionLevel }>> = {
  fajr: { kind: 'question' },
  dhuhr: { kind: 'verse' },
  asr: { kind: 'deed', level: 'full' },
  isha: { kind: 'tenVerses', level: 'full' },
};

/** What the companion offers until the next prayer, unless it was put away. */
export function invitationAt(
  context: PrayerContext,
  settings: Settings,
  device: DeviceRecords,
): Invitation | null {
  const { at, previous, today } = context;
  const invitation = INVITATIONS[previous.prayer];
  if (!invitation) return null;
  const { kind, level } = invitation;
  const zone = settings.location.zone ?? '';
  const window = windowKeyAt(context, zone);
  if ((level && level !== companionLevel(at, settings)) || putAway(device, kind, window)) return null;
  return {
    kind,
    window,
    thought: level ? null : thoughtOfDay(placeDateAt(previous.start, zone)),
    heading: kind !== 'question' || Number(at) < Number(today.sunrise) + MORNING_HEADING_MS,
  };
}

export function withNotNow(device: DeviceRecords, kind: InvitationKind, window: WindowKey): DeviceRecords {
  return putAway(device, kind, window) ? device : { ...device, notNow: { ...device.notNow, [kind]: window } };
}

/** The minutes around iftar in which the words before eating show. */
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

/** The tasbih is offered for a while after each prayer; in Ramadan iftar comes before maghrib is prayed. */
export function tasbihAt(
  context: PrayerContext,
  settings: Settings,
  device: DeviceRecords,
): TasbihState | null {
  const { at, previous } = context;
  if (companionLevel(at, settings) !== 'full') return null;
  const zone = settings.location.zone ?? '';
  const afterIftar =
    previous.prayer === 'maghrib' &&
    ramadanDayOf(placeDateAt(previous.start, zone), reckoningOf(settings)) !== null;
  const start = minutesAfter(previous.start, afterIftar ? settings.adhan.delayMinutes.maghrib : 0);
  if (at < start || at >= minutesAfter(start, TASBIH_MINUTES)) return null;
  const window = windowKeyAt(context, zone);
  return { window, prayer: previous.prayer, counts: tasbihFor(device, window), of: TASBIH_RINGS };
}

/** Counts one on a ring that isn't full. The first tap after a prayer begins all rings anew. */
export function withTasbihTap(device: DeviceRecords, window: WindowKey, ring: number): DeviceRecords {
  const counts = tasbihFor(device, window);
  if (!(counts[ring] < TASBIH_RINGS[ring])) return device;
  counts[ring] += 1;
  return { ...device, tasbih: { window, counts } };
}

export function iftarCountdownOn(
  date: CivilDate,
  settings: Settings,
  person: PersonRecords,
): IftarCountdown | null {
  const ramadanDay = ramadanDayOf(date, reckoningOf(settings));
  const iftar = iftarOn(date, settings);
  if (!settings.setupComplete || !ramadanDay || !iftar) return null;
  const from = minutesAfter(iftar, -IFTAR_COUNTDOWN_MINUTES);
  const wanted = companionLevel(from, settings) === 'full';
  if (!wanted || inDaysOff(person, date, reckoningOf(settings))) return null;
  return { day: date, ramadanDay, from, iftar, until: iftarLineWindow({ maghrib: iftar }).to };
}

export const iftarCountdownPlanKey = (settings: Settings) => timesKey('iftar', settings, settings.companion);
export const iftarCountdownRecordsKey = ({ fasts }: PersonRecords) => JSON.stringify([fasts.daysOffSince]);

const minutesAfter = (instant: Date, minutes: number) => new Date(Number(instant) + minutes * MINUTE_MS);
