import type { Settings } from '@/core/document/document';
import { planDayOf } from '@/core/document/plan';
import type { PlanGoal, PlanWhen } from '@/core/document/plan-terms';
import type { QuranPlan } from '@/core/document/reading';
import { withActiveReading } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { ayahIndex, PAGE_COUNT, PAGE_STARTS } from '@/core/quran/units';
import { tabReading, tabReadings } from '@/core/quran-tab/readings';
import type { I18n } from '@/core/text/i18n';
import { planRemindDefault } from './lines';
import { type PlanChoice, planFor, planSave, withPlan } from './list';
import { type PacedChoice, planDefaults, planGoalPrayers, planLive, planToday } from './paced';

// Making a plan, and changing one. Nothing is stored before the choice is saved.

/** `remindTouched`: the user has said whether to be reminded, so a change of kind no longer decides it. */
export type SheetChoice = PlanChoice & { remindTouched: boolean };

export function choiceFor(plan: QuranPlan | null, reading: string, today: number): SheetChoice {
  const defaults = planDefaults(plan?.kind === 'paced' ? plan : null, today);
  return {
    reading,
    kind: plan?.kind ?? 'paced',
    paced: plan?.kind === 'own' && planLive(plan) ? { ...defaults, from: 'keep' } : defaults,
    when: plan?.kind === 'own' ? plan.when : 'any',
    remind: plan?.remind ?? true,
    remindTouched: plan !== null,
  };
}

export const withKind = (choice: SheetChoice, kind: QuranPlan['kind']): SheetChoice => ({
  ...choice,
  kind,
  remind: choice.remindTouched ? choice.remind : planRemindDefault(kind, choice.when),
});

export const withWhen = (choice: SheetChoice, when: PlanWhen): SheetChoice => ({
  ...choice,
  when,
  remind: when !== 'any' && (choice.remind || !choice.remindTouched),
});

export function withGoal(choice: SheetChoice, goal: PlanGoal, today: number): SheetChoice {
  const { paced } = choice;
  const after = planGoalPrayers(paced.goal, goal, paced.after);
  const startDay = goal === 'month' ? paced.startDay : today;
  return { ...choice, paced: { ...paced, goal, after, startDay } };
}

export const withPaced = (choice: SheetChoice, paced: Partial<PacedChoice>): SheetChoice => ({
  ...choice,
  paced: { ...choice.paced, ...paced },
});

/** Saves the chosen plan of a reading: in place of its old one, or moved to another reading. */
export function withChosenPlan(
  settings: Settings,
  reading: string,
  choice: SheetChoice,
  now: Date,
  i18n: I18n,
): Settings {
  const today = planDayOf(now);
  const current = planFor(settings, reading);
  const plan = planSave(
    current,
    choice,
    today,
    readingPosition(settings, choice, i18n),
    reckoningOf(settings),
  );
  const rolled = plan.kind === 'paced' ? planToday(plan, today) : plan;
  return withActiveReading(withPlan(settings, rolled, current ? reading : undefined), choice.reading);
}

const LAST_PAGE = ayahIndex(...PAGE_STARTS[PAGE_COUNT - 1]);

/** The position of the chosen reading. One on the last page goes on from the beginning. */
export function readingPosition(settings: Settings, { reading }: PlanChoice, i18n: I18n): number {
  const active = tabReading(settings, i18n);
  const other = tabReadings(settings, i18n).find(({ id }) => id === reading && id !== active.id);
  const { surah, ayah } = other ?? active;
  const here = ayahIndex(surah, ayah);
  return here < LAST_PAGE ? here : 0;
}
