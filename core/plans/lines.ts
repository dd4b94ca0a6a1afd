import { planComplete, planDate, planNextSitting, planSittings } from '@/core/document/plan';
import type { PlanWhen } from '@/core/document/plan-terms';
import type { PlanLogEntry, QuranPlan } from '@/core/document/reading';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { planDays, planRangeLabel, planToday } from './paced';

// Short texts about a plan, for lists.

/** The fields that reminders depend on, of a plan or of the choice for one. */
export type PlanReminding = {
  kind: QuranPlan['kind'];
  remind: boolean;
  when?: PlanWhen;
  after?: readonly FardPrayer[];
};

export const planRemindDefault = (kind: QuranPlan['kind'], when: PlanWhen = 'any') =>
  kind === 'paced' || when !== 'any';

/** A plan without a time can't remind of it. */
export const planRemindCan = ({ kind, when }: PlanReminding) => planRemindDefault(kind, when);

export const planRemindOn = (plan: PlanReminding) => plan.remind && planRemindCan(plan);

/** A month's khatmah names its own days, as one for Ramadan may have fewer than thirty. */
export function planPaceLine(plan: QuranPlan, { t, count }: I18n): string {
  if (plan.kind === 'own') return t('plan.kind.own');
  return plan.goal === 'month'
    ? t('plan.goal.days', { days: count('day', plan.days) })
    : t(`plan.goal.${plan.goal}`);
}

export const planWhenLine = (when: PlanWhen, { t }: I18n) => t(`plan.when.${when}`);

export const planGoOnLine = (plan: Extract<QuranPlan, { kind: 'own' }>, { t }: I18n) =>
  t(plan.log.length > 0 ? 'plan.own.goOn' : 'plan.own.begin', { place: planRangeLabel(plan.pos, plan.pos) });

export function planSittingWhen({ day, at }: PlanLogEntry, today: number, i18n: I18n): string {
  const longAgo = today - day > 6;
  const date = i18n.dateWith(
    planDate(day),
    longAgo ? { weekday: 'short', day: 'numeric', month: 'short' } : { weekday: 'long' },
  );
  if (at === 'day') return date;
  if (at === 'night' || at === 'morning') {
    return i18n.t(longAgo ? `plan.sitting.${at}.date` : `plan.sitting.${at}`, { day: date });
  }
  return i18n.t('plan.sitting.afterOn', { day: date, prayer: i18n.prayer(at) });
}

export function planRemindLine(plan: PlanReminding, { t, prayer }: I18n): string {
  const { kind, when, after = FARD } = plan;
  if (!planRemindCan(plan)) return t('plan.remind.needsTime');
  if (!plan.remind) return t('plan.remind.off');
  if (kind === 'own' && when === 'qiyam') return t('plan.remind.qiyam');
  const names = FARD.filter((name) => (kind === 'own' ? name === when : after.includes(name))).map(prayer);
  const last = names.pop() ?? '';
  const rest = names.join(t('plan.list.sep'));
  return t('plan.remind.after', { prayers: rest ? t('plan.list.and', { rest, last }) : last });
}

export function planReadingLine(plan: QuranPlan, day: number, i18n: I18n): string {
  const { t } = i18n;
  if (planComplete(plan)) return t('plan.khatmah.title');
  if (plan.kind === 'own') return t('plan.line.own', { when: t(`plan.when.${plan.when}.inline`) });
  const { n, of } = planDays(plan, day);
  return t('plan.line.paced', { goal: planPaceLine(plan, i18n), n, of });
}

export function planShortLine(plan: QuranPlan, day: number, i18n: I18n): string {
  const { t } = i18n;
  if (planComplete(plan)) return t('plan.khatmah.title');
  if (plan.kind === 'own') return planGoOnLine(plan, i18n);
  const { untilStart } = planDays(plan, day);
  if (untilStart > 0) {
    const date = i18n.dateWith(planDate(plan.startDay), { day: 'numeric', month: 'short' });
    return t('plan.deck.waiting.sub', { date, days: i18n.count('day', untilStart) });
  }
  const sittings = planSittings(planToday(plan, day));
  const next = sittings[planNextSitting(sittings)];
  if (!next) return t('plan.deck.done');
  return t('plan.short.next', {
    prayer: i18n.prayer(next.prayer),
    range: planRangeLabel(next.from, next.to),
  });
}
