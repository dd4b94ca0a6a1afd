import { daysToRamadan, hijriMonthLength } from '@/core/companion/ramadan';
import {
  PLAN_WORDS_A_MINUTE,
  type PlanSitting,
  planComplete,
  planDate,
  planPageEnd,
} from '@/core/document/plan';
import { PLAN_GOAL_DAYS, type PlanGoal } from '@/core/document/plan-terms';
import type { PacedPlan, QuranPlan } from '@/core/document/reading';
import { clamp } from '@/core/numbers';
import { civilDateAt } from '@/core/prayer/civil-date';
import type { Reckoning } from '@/core/prayer/hijri';
import { localDay, ramadanDay } from '@/core/prayer/hijri';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import { SURAHS } from '@/core/quran/surahs';
import {
  AYAH_COUNT,
  type AyahRef,
  ayahAt,
  ayahIndex,
  juzOf,
  PAGE_COUNT,
  PAGE_STARTS,
  pageOf,
  wordsBetween,
} from '@/core/quran/units';

// Paced plans, which read the Quran to its end in a number of days.

const PLAN_DEFAULT_GOAL: PlanGoal = 'year';
/** In Ramadan maghrib is iftar, and isha is followed by taraweeh. */
const PLAN_RAMADAN_PRAYERS: readonly FardPrayer[] = ['fajr', 'dhuhr', 'asr'];

const MID_RAMADAN = 15;
/**
 * How many days a plan made for 1 Ramadan can be off it, once a masjid or the user counts the Hijri days differently.
 */
const NEAR_RAMADAN_DAYS = 2;

/** What the user chooses for a khatmah: its pace, its prayers, where it begins and when. */
export type PacedChoice = {
  goal: PlanGoal;
  after: FardPrayer[];
  from: 'keep' | 'here' | 'start';
  startDay: number;
};

/** The fields of a paced plan that a choice decides. */
export type ReadingPlan = Omit<PacedPlan, 'kind' | 'reading' | 'remind'>;

export const planLive = <Plan extends QuranPlan>(plan: Plan | null): plan is Plan =>
  plan !== null && !planComplete(plan);

/** The days of a pace. A month's khatmah that begins around 1 Ramadan never goes on after Ramadan. */
export function planGoalDays(goal: PlanGoal, startDay: number, reckoning: Reckoning): number {
  const middle = planDate(startDay + MID_RAMADAN - 1);
  const day = goal === 'month' ? ramadanDay(middle, reckoning) : null;
  if (day === null || Math.abs(day - MID_RAMADAN) > NEAR_RAMADAN_DAYS) return PLAN_GOAL_DAYS[goal];
  const toItsEnd = hijriMonthLength(civilDateAt(middle), reckoning) + MID_RAMADAN - day;
  return Math.min(PLAN_GOAL_DAYS.month, toItsEnd);
}

/** The plan with its share of a day. The share is set once a day: reading beyond it counts for tomorrow. */
export function planToday(plan: PacedPlan, day: number): PacedPlan {
  if (planComplete(plan)) return plan;
  if (day < plan.startDay) return plan.today ? { ...plan, today: null } : plan;
  if (plan.today?.day === day) return plan;

  const page = pageAt(plan.pos);
  const pagesLeft = PAGE_COUNT - page + 1;
  const daysLeft = plan.days - (day - plan.startDay);
  const pages = Math.min(pagesLeft, daysLeft >= 1 ? Math.ceil(pagesLeft / daysLeft) : firstPace(plan));
  return { ...plan, today: { day, from: plan.pos, to: planPageEnd(page + pages - 1), pages } };
}

export function planDays({ startDay, days }: PacedPlan, day: number) {
  const n = day - startDay + 1;
  return {
    n: clamp(n, 1, days),
    of: days,
    over: Math.max(0, n - days),
    untilStart: Math.max(0, startDay - day),
  };
}

export const planLastDay = ({ startDay, days }: PacedPlan) => startDay + days - 1;

/** The days that a completed plan took. */
export function planDaysTaken({ startDay, hist }: PacedPlan, day: number): number {
  return Math.max(hist.at(-1) ?? day, startDay) - startDay + 1;
}

/**
 * Compares the reading with an even pace, in pages as the shares are: ayahs are long at the beginning and short at
 * the end. A page behind is still on track. Today's share counts, as due and as read, once all of it is read.
 */
export function planStanding({ startDay, startIdx, days, pos, today }: PacedPlan, day: number) {
  const share = today?.day === day ? today : null;
  const isDone = share !== null && pos > share.to;
  const read = share && !isDone ? share.from : pos;
  const elapsed = clamp(day - startDay + (isDone ? 1 : 0), 0, days);
  const before = pagesBefore(startIdx);
  const expected = before + ((PAGE_COUNT - before) * elapsed) / days;
  const pages = Math.round(pagesBefore(read) - expected);
  if (pages >= 1) return { state: 'ahead', pages } as const;
  if (pages <= -2) return { state: 'behind', pages: -pages } as const;
  return { state: 'on', pages: 0 } as const;
}

/** Where the plan stands, and what part of its pages is read, 0 to 1. */
export function planPlace({ startIdx, pos }: QuranPlan) {
  const { surah, ayah } = ayahAt(pos);
  const before = pagesBefore(startIdx);
  const progress = clamp((pagesBefore(pos) - before) / (PAGE_COUNT - before), 0, 1);
  return { surah, ayah, page: pageOf(surah, ayah), juz: juzOf(surah, ayah), progress };
}

/** Al-Kahf 10, Al-Kahf 10–16, or Al-Kahf 107 – Maryam 5. */
export function planRangeLabel(from: number, to: number): string {
  const first = ayahAt(from);
  const last = ayahAt(Math.max(from, to));
  const label = ({ surah, ayah }: AyahRef) => `${SURAHS[surah - 1].name} ${ayah}`;
  if (first.surah !== last.surah) return `${label(first)} – ${label(last)}`;
  return first.ayah === last.ayah ? label(first) : `${label(first)}–${last.ayah}`;
}

export function planOpenAt({ pos }: QuranPlan, { from, to, done }: PlanSitting): AyahRef {
  return ayahAt(done ? from : clamp(pos, from, to));
}

/** The seven days up to the given one. */
export function planWeek({ hist }: PacedPlan, today: number) {
  return Array.from({ length: 7 }, (_, i) => {
    const day = today - 6 + i;
    return { day, weekday: planDate(day).getDay(), read: hist.includes(day), today: day === today };
  });
}

export function planDefaults(plan: PacedPlan | null, today: number): PacedChoice {
  return planLive(plan)
    ? { goal: plan.goal, after: [...plan.after], from: 'keep', startDay: Math.max(today, plan.startDay) }
    : { goal: PLAN_DEFAULT_GOAL, after: [...FARD], from: 'here', startDay: today };
}

export function planGoalPrayers(before: PlanGoal, goal: PlanGoal, prayers: FardPrayer[]): FardPrayer[] {
  if (before === goal) return prayers;
  if (goal === 'month') return [...PLAN_RAMADAN_PRAYERS];
  return before === 'month' ? [...FARD] : prayers;
}

/** Whether a choice leaves the plan's days as they are. */
export function planKeepsSchedule(plan: PacedPlan | null, choice: PacedChoice, today: number): boolean {
  if (!planLive(plan) || choice.goal !== plan.goal || choice.from !== 'keep') return false;
  return choice.startDay === plan.startDay || Math.max(choice.startDay, plan.startDay) <= today;
}

/** What a choice will ask of the user. `here` is the place of the reading. */
export function planSummary(
  plan: PacedPlan | null,
  choice: PacedChoice,
  today: number,
  here: number,
  reckoning: Reckoning = 0,
) {
  const startIdx = startOf(plan, choice, here);
  const sittings = Math.max(1, choice.after.length);
  const kept = planKeepsSchedule(plan, choice, today) ? plan : null;
  const startDay = kept ? kept.startDay : Math.max(today, choice.startDay);
  const pagesLeft = PAGE_COUNT - pageAt(startIdx) + 1;
  // Once its last day has passed, a plan goes on with as many pages a day as it began with.
  const latePace = kept && planLastDay(kept) < today ? Math.min(pagesLeft, firstPace(kept)) : 0;
  const lastDay = latePace
    ? today + Math.ceil(pagesLeft / latePace) - 1
    : startDay + (kept?.days ?? planGoalDays(choice.goal, startDay, reckoning)) - 1;
  const days = latePace ? pagesLeft / latePace : lastDay - Math.max(today, startDay) + 1;
  const words = wordsBetween(startIdx, AYAH_COUNT - 1);
  return {
    pages: latePace || Math.ceil(pagesLeft / days),
    sittings,
    minutes: Math.max(1, Math.round(words / days / sittings / PLAN_WORDS_A_MINUTE)),
    startIdx,
    startDay,
    lastDay,
  };
}

/** The schedule that a choice makes: the plan's own with other prayers, or a new one. */
export function planWith(
  plan: PacedPlan | null,
  choice: PacedChoice,
  today: number,
  here: number,
  reckoning: Reckoning = 0,
): ReadingPlan {
  const chosen = FARD.filter((prayer) => choice.after.includes(prayer));
  const after = chosen.length > 0 ? chosen : [...FARD];
  if (plan && planKeepsSchedule(plan, choice, today)) return { ...plan, after };

  const startIdx = startOf(plan, choice, here);
  const startDay = Math.max(today, choice.startDay);
  return {
    goal: choice.goal,
    days: planGoalDays(choice.goal, startDay, reckoning),
    after,
    startDay,
    startIdx,
    pos: startIdx,
    today: null,
    hist: choice.from === 'keep' && planLive(plan) ? [...plan.hist] : [],
  };
}

/** Noon of the next 1 Ramadan, or null during Ramadan. */
export function ramadanAhead(date: Date, reckoning: Reckoning): Date | null {
  if (ramadanDay(date, reckoning)) return null;
  return localDay(date, daysToRamadan(civilDateAt(date), reckoning));
}

function startOf(plan: PacedPlan | null, { from }: PacedChoice, here: number): number {
  if (from === 'keep' && planLive(plan)) return plan.pos;
  return from === 'start' ? 0 : clamp(here, 0, AYAH_COUNT - 1);
}

/** The pages a day that a plan began with. */
const firstPace = ({ startIdx, days }: PacedPlan) => Math.ceil((PAGE_COUNT - pageAt(startIdx) + 1) / days);

function pageAt(index: number): number {
  const { surah, ayah } = ayahAt(index);
  return pageOf(surah, ayah);
}

/** Pages before an ayah, the begun one as a fraction. */
function pagesBefore(index: number): number {
  if (index >= AYAH_COUNT) return PAGE_COUNT;
  const page = pageAt(index);
  const first = ayahIndex(...PAGE_STARTS[page - 1]);
  return page - 1 + (index - first) / (planPageEnd(page) - first + 1);
}
