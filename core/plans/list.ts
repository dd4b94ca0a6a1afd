import { type Settings, withQuran } from '@/core/document/document';
import { planComplete } from '@/core/document/plan';
import { PLANS_MAX, type PlanWhen } from '@/core/document/plan-terms';
import type { QuranPlan, Reading } from '@/core/document/reading';
import { FIRST_READING_ID } from '@/core/document/terms';
import { activeReadingId, withEachPlan } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { clamp } from '@/core/numbers';
import type { Reckoning } from '@/core/prayer/hijri';
import { AYAH_COUNT } from '@/core/quran/units';
import type { Removal } from '@/core/quran-tab/removals';
import { type PacedChoice, planGoalDays, planLive, planToday, planWith } from './paced';

// Each of the user's readings can have one plan.

export type ReadingWithPlan = { reading: Reading; plan: QuranPlan };

/** What the user chooses for a plan. `paced.from` tells where it begins, whatever its kind. */
export type PlanChoice = {
  reading: string;
  kind: QuranPlan['kind'];
  paced: PacedChoice;
  when: PlanWhen;
  remind: boolean;
};

export const planFor = ({ quran }: Settings, reading: string): QuranPlan | null =>
  quran.plans.find((plan) => plan.reading === reading) ?? null;

export const activePlan = (settings: Settings) => planFor(settings, activeReadingId(settings));

export function plansOf(settings: Settings, readings: readonly Reading[]): ReadingWithPlan[] {
  return readings.flatMap((reading) => {
    const plan = planFor(settings, reading.id);
    return plan ? [{ reading, plan }] : [];
  });
}

/** The active reading comes first. */
export function readingsWithoutPlan(settings: Settings, readings: readonly Reading[]): Reading[] {
  const free = readings.filter(({ id }) => !planFor(settings, id));
  const isActive = ({ id }: Reading) => id === activeReadingId(settings);
  return [...free.filter(isActive), ...free.filter((reading) => !isActive(reading))];
}

/** Adds a plan. One that moves `from` another reading keeps its place in the list. */
export function withPlan(settings: Settings, plan: QuranPlan, from?: string): Settings {
  const { plans, readings } = settings.quran;
  const replaced = [plan.reading, from].find((id) => plans.some(({ reading }) => reading === id));
  const list = replaced
    ? plans
        .filter(({ reading }) => reading === replaced || reading !== from)
        .map((each) => (each.reading === replaced ? plan : each))
    : [...plans, plan];
  if (list.length <= PLANS_MAX) return withQuran(settings, { plans: list });

  const owners = [plan.reading, ...(readings.length > 0 ? readings.map(({ id }) => id) : [FIRST_READING_ID])];
  const owned = list.filter(({ reading }) => owners.includes(reading));
  return withQuran(settings, { plans: owned.slice(0, PLANS_MAX) });
}

export function withoutPlan(settings: Settings, reading: string): Settings {
  const plans = settings.quran.plans.filter((plan) => plan.reading !== reading);
  return plans.length === settings.quran.plans.length ? settings : withQuran(settings, { plans });
}

/** Ends the plan of a reading, with a way to bring it back as it was. Null if there is none. */
export function planRemoval(settings: Settings, reading: string): Removal | null {
  const plan = planFor(settings, reading);
  if (!plan) return null;
  return {
    apply: (now) => withoutPlan(now, reading),
    undo: (now) => (planFor(now, reading) ? now : withPlan(now, plan)),
  };
}

/** Gives every paced plan its share of a day, and one for Ramadan the days that it has as counted now. */
export const withPlansToday = (settings: Settings, day: number) =>
  withEachPlan(settings, (plan) => {
    if (plan.kind !== 'paced' || planComplete(plan)) return plan;
    const days =
      plan.goal === 'month' ? planGoalDays('month', plan.startDay, reckoningOf(settings)) : plan.days;
    return planToday(days === plan.days ? plan : { ...plan, days }, day);
  });

/** The plan that a choice makes of a reading's `current` one. `here` is where the reading stands. */
export function planSave(
  current: QuranPlan | null,
  choice: PlanChoice,
  today: number,
  here: number,
  reckoning: Reckoning = 0,
): QuranPlan {
  const { reading, paced, when } = choice;
  const kept = paced.from === 'keep' && planLive(current) ? current : null;
  if (choice.kind === 'paced') {
    const schedule =
      current?.kind === 'paced'
        ? planWith(current, paced, today, here, reckoning)
        : planWith(null, paced, today, kept?.pos ?? here, reckoning);
    return { ...schedule, kind: 'paced', reading, remind: choice.remind };
  }
  const begin = paced.from === 'start' ? 0 : clamp(here, 0, AYAH_COUNT - 1);
  const pos = kept?.pos ?? begin;
  const { startDay, startIdx, log } =
    kept?.kind === 'own' ? kept : { startDay: today, startIdx: pos, log: [] };
  const remind = choice.remind && when !== 'any';
  return { kind: 'own', reading, when, remind, startDay, startIdx, pos, log };
}
