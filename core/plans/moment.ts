import type { Settings } from '@/core/document/document';
import { planDate, planDayOf } from '@/core/document/plan';
import { planTimesAt } from '@/core/document/updaters';
import type { PlanMoment } from './due';

/** Calculates the day's prayer times only for users who have a plan. */
export function planMoment(now: Date, settings: Settings): PlanMoment {
  const day = planDayOf(now);
  const times = settings.quran.plans.length > 0 ? planTimesAt(settings, planDate(day)) : null;
  return { now, day, times };
}
