import { MINUTE_MS } from '@/core/numbers';
import { dayNumberOf } from '@/core/prayer/civil-date';
import type { FardPrayer } from '@/core/prayer/terms';
import { SURAHS } from '@/core/quran/surahs';
import {
  AYAH_COUNT,
  ayahIndex,
  PAGE_COUNT,
  PAGE_STARTS,
  RUKU_STARTS,
  wordsBetween,
} from '@/core/quran/units';
import { PLAN_LOG_MAX, type PlanPeriodName } from './plan-terms';
import { isAyah, type OwnPlan, type PacedPlan, type QuranPlan } from './reading';

/** A jump farther ahead than this counts as looking something up, not as progress. */
export const PLAN_REACH_AYAHS = 80;
/** How much a sitting may grow or shrink to end where a ruku ends, as a share of its ayahs. */
const PLAN_RUKU_REACH = 0.3;
export const PLAN_WORDS_A_MINUTE = 80;
/** Reading after a shorter break belongs to the same sitting. */
export const PLAN_SITTING_MERGE_MS = 30 * MINUTE_MS;

/** A part of a plan day. The hours before fajr belong to the night of the day before. */
export type PlanPeriod = { day: number; at: PlanPeriodName };

/** The ayahs to read after one prayer. `from` and `to` are indices into the whole Quran. */
export type PlanSitting = {
  prayer: FardPrayer;
  from: number;
  to: number;
  ayahs: number;
  words: number;
  minutes: number;
  done: boolean;
};

/** What the user has just completed. */
export type PlanEvent = { kind: 'khatmah' } | { kind: 'day' } | { kind: 'sitting'; prayer: FardPrayer };
type PlanStep = { plan: PacedPlan; event: PlanEvent | null };

/** Plan days are counted from 1 January 1970 on the phone's own calendar. */
export const planDayOf = dayNumberOf;

/** Noon of a plan day: at noon a change of clocks never leads to another date. */
export const planDate = (day: number) => new Date(1970, 0, 1 + day, 12);

export const planComplete = (plan: QuranPlan) => plan.pos >= AYAH_COUNT;

const PERIODS = [
  ['isha', 'night'],
  ['maghrib', 'maghrib'],
  ['asr', 'asr'],
  ['dhuhr', 'dhuhr'],
  ['sunrise', 'morning'],
  ['fajr', 'fajr'],
] as const;
type DayTimes = Readonly<Record<(typeof PERIODS)[number][0], Date>>;

/** `times` are those of the instant's own date, or null if unknown. */
export function planPeriod(instant: Date, times: DayTimes | null): PlanPeriod {
  const day = planDayOf(instant);
  if (!times) return { day, at: 'day' };
  const begun = PERIODS.find(([event]) => instant >= times[event]);
  return begun ? { day, at: begun[1] } : { day: day - 1, at: 'night' };
}

/**
 * Divides today's share over the plan's prayers, into sittings of about the same number of words. A sitting ends with a
 * ruku if one ends near. The user's progress doesn't move these ends.
 */
export function planSittings({ today, after, pos }: PacedPlan): PlanSitting[] {
  if (!today) return [];
  const shareWords = wordsBetween(today.from, today.to);
  const prayers = after.slice(0, today.to - today.from + 1);
  let from = today.from;
  return prayers.map((prayer, i) => {
    const sittingsLeft = prayers.length - 1 - i;
    const target = (shareWords * (i + 1)) / prayers.length;
    const to = sittingsLeft === 0 ? today.to : sittingEnd(today.from, from, today.to - sittingsLeft, target);
    const words = wordsBetween(from, to);
    const minutes = Math.max(1, Math.round(words / PLAN_WORDS_A_MINUTE));
    const sitting = { prayer, from, to, ayahs: to - from + 1, words, minutes, done: pos > to };
    from = to + 1;
    return sitting;
  });
}

export const planNextSitting = (sittings: readonly PlanSitting[]) => sittings.findIndex(({ done }) => !done);

/** The last ayah of a page. */
export function planPageEnd(page: number): number {
  return page >= PAGE_COUNT ? AYAH_COUNT - 1 : ayahIndex(...PAGE_STARTS[page]) - 1;
}

/** Marks all before the user's new place as read, and the ayah itself if it is the last of its surah. */
export function planAdvance(plan: PacedPlan, surah: number, ayah: number): PlanStep {
  const pos = positionAt(plan, surah, ayah);
  return pos === null ? { plan, event: null } : moveTo(plan, pos);
}

/** Toggles a sitting: marks it and all before it as read, or it and all after it as unread. */
export function planTick(plan: PacedPlan, index: number): PlanStep {
  const sitting = planSittings(plan)[index];
  if (!sitting) return { plan, event: null };
  return moveTo(plan, sitting.done ? sitting.from : sitting.to + 1);
}

/** Where the user is, the last ayah on the screen, both counted from 0, and for how long they have been there. */
export type PlanStay = { place: number; last: number; ms: number };

/**
 * Marks the sitting that the user is in as read if it ends on the screen, or all of today's share: no scroll or turn may
 * follow. Even a quick reader needs half as long for a sitting as the plan reckons.
 */
export function planStay(plan: PacedPlan, { place, last, ms }: PlanStay): PacedPlan {
  const sittings = planSittings(plan);
  const next = planNextSitting(sittings);
  if (next < 0 || place < sittings[next].from || place > plan.pos) return plan;
  const isRead = ({ to }: PlanSitting, pace: number) =>
    to <= last && wordsBetween(place, to) * MINUTE_MS <= pace * PLAN_WORDS_A_MINUTE * ms;
  const end = sittings.length - 1;
  // Long enough for all of today's share, and longer than even a slow reader needs for this sitting alone.
  if (end - next >= 2 && isRead(sittings[end], 1) && isRead(sittings[next], 0.2))
    return planTick(plan, end).plan;
  return isRead(sittings[next], 2) ? planTick(plan, next).plan : plan;
}

/** What the user completed between two states of a plan. Null if the schedule changed. */
export function planProgress(before: PacedPlan | null, after: PacedPlan | null): PlanEvent | null {
  if (!before || !after || planComplete(before)) return null;
  const sameSchedule =
    before.startDay === after.startDay && before.startIdx === after.startIdx && before.days === after.days;
  return sameSchedule ? eventSince(before.pos, after) : null;
}

/** Logs that the user read up to an ayah. Extends the last entry if it belongs to the same sitting. */
export function ownKeep(plan: OwnPlan, lastRead: number, { day, at }: PlanPeriod, ts: number): OwnPlan {
  const to = Math.min(lastRead, AYAH_COUNT - 1);
  if (to < plan.pos || planComplete(plan)) return plan;
  const last = plan.log.at(-1);
  const sinceLast = last ? ts - last.ts : -1;
  const sameSitting =
    last?.day === day &&
    last.at === at &&
    last.to + 1 === plan.pos &&
    sinceLast >= 0 &&
    sinceLast < PLAN_SITTING_MERGE_MS;
  const log = sameSitting
    ? [...plan.log.slice(0, -1), { ...last, to, ts }]
    : [...plan.log, { day, at, from: plan.pos, to, ts }];
  return { ...plan, pos: to + 1, log: log.slice(-PLAN_LOG_MAX) };
}

export function ownAdvance(
  plan: OwnPlan,
  surah: number,
  ayah: number,
  period: () => PlanPeriod,
  ts: number,
): OwnPlan {
  const pos = positionAt(plan, surah, ayah);
  return pos === null ? plan : ownKeep(plan, pos - 1, period(), ts);
}

/** The plan's position once the user is at an ayah. Null if they jumped there, or went back. */
function positionAt(plan: QuranPlan, surah: number, ayah: number): number | null {
  if (!isAyah(surah, ayah) || planComplete(plan)) return null;
  const index = ayahIndex(surah, ayah);
  if (index <= plan.pos || index > plan.pos + PLAN_REACH_AYAHS) return null;
  return ayah === SURAHS[surah - 1].ayahs ? index + 1 : index;
}

function moveTo(plan: PacedPlan, pos: number): PlanStep {
  const moved = { ...plan, pos, hist: historyAt(plan, pos) };
  return { plan: moved, event: eventSince(plan.pos, moved) };
}

function historyAt({ today, hist }: PacedPlan, pos: number): number[] {
  if (!today || pos > today.to === hist.includes(today.day)) return hist;
  return pos > today.to
    ? [...hist, today.day].sort((a, b) => a - b)
    : hist.filter((day) => day !== today.day);
}

function eventSince(pos: number, plan: PacedPlan): PlanEvent | null {
  if (plan.pos <= pos) return null;
  if (planComplete(plan)) return { kind: 'khatmah' };
  const completed = planSittings(plan).findLast(({ to }) => to >= pos && to < plan.pos);
  if (!plan.today || !completed) return null;
  return plan.pos > plan.today.to ? { kind: 'day' } : { kind: 'sitting', prayer: completed.prayer };
}

/** The last ayah of a sitting from `from` on: near `targetWords` of the share, and at the end of a ruku if possible. */
function sittingEnd(shareFrom: number, from: number, limit: number, targetWords: number): number {
  let end = from;
  while (end < limit && wordsBetween(shareFrom, end) + wordsBetween(end + 1, end + 1) / 2 < targetWords)
    end += 1;

  const reach = Math.max(1, Math.round((end - from + 1) * PLAN_RUKU_REACH));
  for (let distance = 0; distance <= reach; distance += 1) {
    for (const candidate of [end + distance, end - distance]) {
      if (candidate >= from && candidate <= limit && rukuEnds().has(candidate)) return candidate;
    }
  }
  return end;
}

let ends: Set<number> | undefined;

function rukuEnds(): Set<number> {
  ends ??= new Set([...RUKU_STARTS.map(([surah, ayah]) => ayahIndex(surah, ayah) - 1), AYAH_COUNT - 1]);
  return ends;
}
