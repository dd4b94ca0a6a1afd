import type { Settings } from '@/core/document/document';
import {
  ownKeep,
  type PlanPeriod,
  planComplete,
  planNextSitting,
  planPageEnd,
  planPeriod,
  planSittings,
} from '@/core/document/plan';
import type { PlanWhen } from '@/core/document/plan-terms';
import type { OwnPlan, PlanLogEntry, QuranPlan, Reading } from '@/core/document/reading';
import { DAY_MS } from '@/core/numbers';
import type { PrayerDay } from '@/core/prayer/day';
import { FARD } from '@/core/prayer/terms';
import { SURAHS } from '@/core/quran/surahs';
import { AYAH_COUNT, type AyahRef, ayahAt, ayahIndex, pageOf } from '@/core/quran/units';
import { plansOf, type ReadingWithPlan } from './list';
import { planOpenAt, planToday } from './paced';

// Which reading plan is due, and when.

/** An instant with its plan day and that day's prayer times, where they are known. */
export type PlanMoment = { now: Date; day: number; times: PrayerDay | null };

/**
 * Rank 0 is due now, 1 later today, 2 at no known time, 3 done for now or waiting to start, 4 complete. `at` sorts the
 * plans of a rank, and `order`, the plan's usual time of day, those that are left equal.
 */
export type PlanDue = { rank: 0 | 1 | 2 | 3 | 4; at: number; order: number };

const DAYTIMES = ['fajr', 'morning', 'dhuhr', 'asr', 'maghrib', 'isha'];

export const planNightTime = (when: PlanWhen) => when === 'isha' || when === 'qiyam';

/** The sitting that already counts for the plan's time today. Reading later than planned counts too. */
export function ownReadInTime(
  { when, log }: OwnPlan,
  period: PlanPeriod,
  today: number,
): PlanLogEntry | null {
  const counts = ({ day, at }: PlanLogEntry) => {
    if (planNightTime(when)) return at === 'night' && day === period.day;
    if (day !== today || when === 'any') return day === today;
    return at === 'day' || (at !== 'night' && DAYTIMES.indexOf(at) >= DAYTIMES.indexOf(when));
  };
  return log.findLast(counts) ?? null;
}

/** Logs a sitting that the user read without the app, up to an ayah. */
export const ownLog = (plan: OwnPlan, lastRead: number, now: Date, times: PrayerDay | null) =>
  ownKeep(plan, Math.max(plan.pos, lastRead), planPeriod(now, times), now.getTime());

/** Where a sitting most likely ended: with the surah, or before that with the page. */
export function ownLogTargets({ pos }: OwnPlan): { surahEnd: number; pageEnd: number | null } {
  const { surah, ayah } = ayahAt(pos);
  const surahEnd = ayahIndex(surah, SURAHS[surah - 1].ayahs);
  const pageEnd = Math.max(planPageEnd(pageOf(surah, ayah)), Math.min(pos, AYAH_COUNT - 1));
  return { surahEnd, pageEnd: pageEnd === surahEnd ? null : pageEnd };
}

export function ownPages({ log }: OwnPlan): number {
  const page = (index: number) => pageOf(ayahAt(index).surah, ayahAt(index).ayah);
  return log.reduce((sum, { from, to }) => sum + page(to) - page(from) + 1, 0);
}

export function planDue(plan: QuranPlan, { now, day, times }: PlanMoment): PlanDue {
  if (planComplete(plan)) return { rank: 4, at: 0, order: Infinity };
  if (plan.kind === 'paced') {
    const rolled = planToday(plan, day);
    const sittings = planSittings(rolled);
    const next = sittings[planNextSitting(sittings)];
    const last = sittings.at(-1);
    if (!next) return { rank: 3, at: 0, order: last ? timeOf(last.prayer, times) : Infinity };
    const at = timeOf(next.prayer, times);
    return { rank: !times ? 2 : at <= Number(now) ? 0 : 1, at, order: at };
  }

  const { when } = plan;
  const order = when === 'any' ? Infinity : timeOf(when, times);
  if (ownReadInTime(plan, planPeriod(now, times), day)) return { rank: 3, at: 0, order };
  if (when === 'any' || !times) return { rank: 2, at: 0, order };
  if (!planNightTime(when)) return { rank: order <= Number(now) ? 0 : 1, at: order, order };
  // Before fajr it is still the night that began yesterday.
  const lastNight = now < times.fajr;
  const isha = Number(times.isha) - (lastNight ? DAY_MS : 0);
  return {
    rank: lastNight || order <= Number(now) ? 0 : 1,
    at: when === 'qiyam' ? isha - 1 : isha,
    order,
  };
}

/** Sorts the plans: first those that are due, the latest on top, then the coming ones. */
export function plansByDue(plans: readonly ReadingWithPlan[], moment: PlanMoment): ReadingWithPlan[] {
  return plans
    .map((entry) => ({ entry, due: planDue(entry.plan, moment) }))
    .sort(
      ({ due: a }, { due: b }) =>
        a.rank - b.rank || (a.rank === 0 ? b.at - a.at : a.at - b.at) || compare(a.order, b.order),
    )
    .map(({ entry }) => entry);
}

/** The plans of the home screen, and whether one of them waits to be read today. */
export function homePlans(settings: Settings, readings: readonly Reading[], moment: PlanMoment) {
  const plans = plansByDue(
    plansOf(settings, readings).filter(({ plan }) => !planComplete(plan)),
    moment,
  );
  const live = plans.some(
    ({ plan }) => planDue(plan, moment).rank < 3 && !(plan.kind === 'own' && plan.when === 'any'),
  );
  return { live, plans };
}

/** Where the reader opens for a plan. */
export function planPlaceOf(plan: QuranPlan, day: number): AyahRef {
  if (plan.kind === 'own') return ayahAt(plan.pos);
  const sittings = planSittings(planToday(plan, day));
  const next = sittings[planNextSitting(sittings)];
  return next ? planOpenAt(plan, next) : ayahAt(plan.pos);
}

/** The time in ms, or the place in the day's order if the prayer times aren't known. */
function timeOf(when: Exclude<PlanWhen, 'any'>, times: PrayerDay | null): number {
  if (when === 'qiyam') return timeOf('isha', times) + 1;
  return times ? Number(times[when]) : FARD.indexOf(when);
}

/** Doesn't subtract, since Infinity - Infinity is NaN. */
const compare = (a: number, b: number) => (a === b ? 0 : a < b ? -1 : 1);
