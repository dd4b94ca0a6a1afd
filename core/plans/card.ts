import type { Settings } from '@/core/document/document';
import { planComplete, planDate } from '@/core/document/plan';
import type { PacedPlan, QuranPlan } from '@/core/document/reading';
import type { ReadingColor } from '@/core/document/terms';
import { activeReadingId } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { type HijriDate, hijriOf } from '@/core/prayer/hijri';
import { tabReadings } from '@/core/quran-tab/readings';
import { MONTH_DAY } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { type PlanMini, planMini } from './deck-row';
import type { PlanMoment } from './due';
import { type PlanReminding, planPaceLine, planRemindCan, planRemindLine, planRemindOn } from './lines';
import { planFor, plansOf, readingsWithoutPlan } from './list';
import { planMoment } from './moment';
import { type OwnBody, ownBody, ownCount } from './own-body';
import { planDays, planDaysTaken, planRangeLabel, planToday } from './paced';
import { FULL_DATE, type PacedBody, pacedBody } from './paced-body';

// The plan of the active reading, as its card tells it, with the plans of the other readings under it.

type PlanCardView = {
  reading: string;
  kicker: string;
  /** The reading's colour, when there are several. */
  color: ReadingColor | null;
  body: PlanBody;
  /** Null if there is nothing to remind of. */
  remind: RemindView | null;
  others: { heading: string; plans: PlanMini[] };
  /** A reading that could have a plan too. */
  another: string | null;
};

export type PlanBody =
  | { state: 'none'; title: string; text: string; label: string }
  | { state: 'complete'; title: string; text: string }
  | { state: 'waiting'; title: string; text: string }
  | ({ state: 'paced' } & PacedBody)
  | ({ state: 'own' } & OwnBody);

export type RemindView = { on: boolean; can: boolean; line: string };
const RAMADAN_BEGINS: Pick<HijriDate, 'day' | 'month'> = { day: 1, month: 9 };

export function planCardView(now: Date, settings: Settings, i18n: I18n): PlanCardView {
  const { t } = i18n;
  const moment = planMoment(now, settings);
  const readings = tabReadings(settings, i18n);
  const id = activeReadingId(settings);
  const reading = readings.find((each) => each.id === id) ?? readings[0];
  const stored = planFor(settings, id);
  const plan = stored?.kind === 'paced' ? planToday(stored, moment.day) : stored;
  const several = readings.length > 1;
  const goal = plan ? planPaceLine(plan, i18n) : '';
  const others = plansOf(settings, readings).filter((each) => each.reading.id !== id);
  const runs = plan !== null && !planComplete(plan);
  return {
    reading: id,
    kicker: several
      ? t('plan.card.kickerNamed', { name: reading.name, goal })
      : t('plan.card.kicker', { goal }),
    color: several ? reading.color : null,
    body: plan ? planBody(plan, moment, settings, i18n) : noPlan(several ? reading.name : '', i18n),
    remind: runs ? remindView(plan, i18n) : null,
    others: {
      heading: t(plan ? 'plan.others' : 'plan.others.all'),
      plans: others.map((each) => planMini(each, moment.day, i18n)),
    },
    another: plan ? (readingsWithoutPlan(settings, readings)[0]?.id ?? null) : null,
  };
}

export const remindView = (plan: PlanReminding, i18n: I18n): RemindView => ({
  on: planRemindOn(plan),
  can: planRemindCan(plan),
  line: planRemindLine(plan, i18n),
});

function noPlan(name: string, { t }: I18n): PlanBody {
  const title = t('plan.new.title');
  const whose = name && t('plan.new.for', { name });
  return {
    state: 'none',
    title,
    text: [whose, t('plan.new.bodyMany')].filter(Boolean).join(' '),
    label: [title, whose].filter(Boolean).join(', '),
  };
}

function planBody(plan: QuranPlan, moment: PlanMoment, settings: Settings, i18n: I18n): PlanBody {
  if (planComplete(plan)) {
    const text = plan.kind === 'own' ? ownCount(plan, i18n) : khatmahText(plan, moment.day, i18n);
    return { state: 'complete', title: i18n.t('plan.khatmah.title'), text };
  }
  if (plan.kind === 'own') return { state: 'own', ...ownBody(plan, moment, i18n) };
  if (planDays(plan, moment.day).untilStart > 0) return waitingBody(plan, moment.day, settings, i18n);
  return { state: 'paced', ...pacedBody(plan, moment, i18n) };
}

function khatmahText(plan: PacedPlan, day: number, i18n: I18n): string {
  const days = i18n.count('day', planDaysTaken(plan, day));
  return i18n.t(plan.startIdx === 0 ? 'plan.khatmah.body' : 'plan.khatmah.body.end', { days });
}

function waitingBody(plan: PacedPlan, day: number, settings: Settings, i18n: I18n): PlanBody {
  const start = planDate(plan.startDay);
  const hijri = hijriOf(start, reckoningOf(settings));
  const withRamadan = hijri.day === RAMADAN_BEGINS.day && hijri.month === RAMADAN_BEGINS.month;
  return {
    state: 'waiting',
    title: withRamadan
      ? i18n.t('plan.waiting.titleRamadan')
      : i18n.t('plan.waiting.title', { date: i18n.dateWith(start, MONTH_DAY) }),
    text: i18n.t('plan.waiting.body', {
      date: i18n.dateWith(start, FULL_DATE),
      days: i18n.count('day', planDays(plan, day).untilStart),
      place: planRangeLabel(plan.pos, plan.pos),
    }),
  };
}
