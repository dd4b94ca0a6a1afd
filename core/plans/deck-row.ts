import type { Settings } from '@/core/document/document';
import { planDate, planNextSitting, planPeriod, planSittings } from '@/core/document/plan';
import type { ReadingColor } from '@/core/document/terms';
import { activeReadingId } from '@/core/document/updaters';
import { tabReadings } from '@/core/quran-tab/readings';
import { MONTH_DAY } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { homePlans, ownReadInTime, type PlanMoment, planDue, planNightTime } from './due';
import { planGoOnLine, planShortLine, planWhenLine } from './lines';
import type { ReadingWithPlan } from './list';
import { planMoment } from './moment';
import { planDays, planRangeLabel, planToday } from './paced';

/** A plan in one line, with the name and colour of its reading. */
export type PlanMini = { reading: string; name: string; color: ReadingColor; line: string };

export type PlanDeckRow = {
  reading: string;
  icon: 'book' | 'check' | 'flag';
  /** The colour of its reading, when there are several plans. */
  color: ReadingColor | null;
  title: string;
  detail: string;
  /** Whether a press opens the text where the plan stands, or the plan itself. */
  opens: 'reading' | 'plan';
};

type PlanDeckView = {
  first: PlanDeckRow;
  others: PlanMini[];
  /** The active reading itself waits here to go on. */
  active: boolean;
};

/** The plan that is due on the home, with the others under it. Null if nothing waits to be read today. */
export function planDeckView(now: Date, settings: Settings, i18n: I18n): PlanDeckView | null {
  const moment = planMoment(now, settings);
  const { live, plans } = homePlans(settings, tabReadings(settings, i18n), moment);
  if (!live) return null;
  const [first, ...others] = plans;
  const row = rowOf(first, moment, i18n);
  const { name: who, color } = first.reading;
  return {
    first:
      others.length > 0
        ? { ...row, color, detail: i18n.t('plan.deck.who', { name: who, text: row.detail }) }
        : row,
    others: others.map((plan) => planMini(plan, moment.day, i18n)),
    active: plans.some(
      ({ reading, plan }) => reading.id === activeReadingId(settings) && planDue(plan, moment).rank < 3,
    ),
  };
}

export const planMini = ({ reading, plan }: ReadingWithPlan, day: number, i18n: I18n): PlanMini => ({
  reading: reading.id,
  name: reading.name,
  color: reading.color,
  line: planShortLine(plan, day, i18n),
});

/** What was read of a plan for this time of day, and from where it goes on. */
export function ownReadLine(
  plan: Extract<ReadingWithPlan['plan'], { kind: 'own' }>,
  { now, day, times }: PlanMoment,
  { t }: I18n,
): string {
  const read = ownReadInTime(plan, planPeriod(now, times), day);
  if (!read) return '';
  return t(planNightTime(plan.when) ? 'plan.own.readTonight' : 'plan.own.readToday', {
    range: planRangeLabel(read.from, read.to),
    place: planRangeLabel(plan.pos, plan.pos),
  });
}

function rowOf({ reading, plan }: ReadingWithPlan, moment: PlanMoment, i18n: I18n): PlanDeckRow {
  const { t, number } = i18n;
  const { day } = moment;
  const row = { reading: reading.id, color: null };
  if (plan.kind === 'own') {
    const read = ownReadLine(plan, moment, i18n);
    return {
      ...row,
      icon: read ? 'check' : 'book',
      title: read || planGoOnLine(plan, i18n),
      detail: planWhenLine(plan.when, i18n),
      opens: 'reading',
    };
  }
  const { n, of, untilStart } = planDays(plan, day);
  if (untilStart > 0) {
    const date = i18n.dateWith(planDate(plan.startDay), MONTH_DAY);
    return {
      ...row,
      icon: 'flag',
      title: t('plan.deck.waiting'),
      detail: t('plan.deck.waiting.sub', { date, days: i18n.count('day', untilStart) }),
      opens: 'plan',
    };
  }
  const sittings = planSittings(planToday(plan, day));
  const done = planNextSitting(sittings);
  const total = number(sittings.length);
  const next = sittings[done];
  if (!next) {
    const detail = t('plan.deck.done.sub', { done: total, total, n: number(n), of: number(of) });
    return { ...row, icon: 'check', title: t('plan.deck.done'), detail, opens: 'plan' };
  }
  return {
    ...row,
    icon: 'book',
    title: t('plan.deck.next', { prayer: i18n.prayer(next.prayer) }),
    detail: t('plan.deck.next.sub', {
      range: planRangeLabel(next.from, next.to),
      minutes: number(next.minutes),
      done: number(done),
      total,
    }),
    opens: 'reading',
  };
}
