import type { Settings } from '@/core/document/document';
import { planComplete, planDate, planSittings } from '@/core/document/plan';
import type { OwnPlan, PacedPlan, QuranPlan } from '@/core/document/reading';
import type { ReadingColor } from '@/core/document/terms';
import { reckoningOf } from '@/core/masjid/reckoning';
import { type HijriDate, hijriOf } from '@/core/prayer/hijri';
import { type AyahRef, PAGE_COUNT } from '@/core/quran/units';
import { tabReadings } from '@/core/quran-tab/readings';
import { MONTH_DAY } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { ownReadLine, type PlanMini, planMini } from './deck-row';
import { ownPages, type PlanMoment, planPlaceOf } from './due';
import {
  type PlanReminding,
  planGoOnLine,
  planRemindCan,
  planRemindLine,
  planRemindOn,
  planSittingWhen,
  planWhenLine,
} from './lines';
import { activeReadingId, planFor, plansOf, readingsWithoutPlan } from './list';
import { planMoment } from './moment';
import {
  planDays,
  planDaysTaken,
  planLastDay,
  planNextSitting,
  planOpenAt,
  planPlace,
  planRangeLabel,
  planStanding,
  planToday,
  planWeek,
} from './paced';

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

type Progress = { title: string; progress: number; place: string };

export type PacedBody = Progress & {
  standing: { state: 'on' | 'ahead' | 'behind'; text: string };
  share: { label: string; text: string } | null;
  sittings: SittingRow[];
  note: { done: boolean; text: string } | null;
  week: { day: number; letter: string; label: string; read: boolean; today: boolean }[];
};

export type SittingRow = {
  prayer: string;
  title: string;
  time: string;
  next: string;
  detail: string;
  done: boolean;
  tick: string;
  opens: AyahRef;
};

export type OwnBody = Progress & {
  /** What was read for this time of day. */
  read: string;
  opens: AyahRef;
  count: string;
  log: { key: string; when: string; range: string }[];
  none: string;
};

export type RemindView = { on: boolean; can: boolean; line: string };

const LOG_SHOWN = 5;
const FULL_DATE = { day: 'numeric', month: 'short', year: 'numeric' } as const;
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
  const goal = plan ? t(plan.kind === 'own' ? 'plan.kind.own' : `plan.goal.${plan.goal}`) : '';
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

const khatmahText = (plan: PacedPlan, day: number, i18n: I18n) =>
  i18n.t('plan.khatmah.body', { days: i18n.count('day', planDaysTaken(plan, day)) });

const ownCount = (plan: OwnPlan, i18n: I18n) =>
  plan.log.length === 0
    ? ''
    : i18n.t('plan.own.readCount', {
        sittings: i18n.count('sitting', plan.log.length),
        pages: i18n.count('page', ownPages(plan)),
      });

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

function pacedBody(plan: PacedPlan, { day, times }: PlanMoment, i18n: I18n): PacedBody {
  const { t, number, count } = i18n;
  const { n, of, over } = planDays(plan, day);
  const { page, juz, progress } = planPlace(plan);
  const { state, pages } = planStanding(plan, day);
  const place = { page: number(page), pages: number(PAGE_COUNT), juz: number(juz) };
  const sittings = planSittings(plan);
  const next = planNextSitting(sittings);
  const isDone = sittings.length > 0 && next < 0;
  return {
    title: t('plan.card.day', { n: number(n), of: number(of) }),
    standing: { state, text: t(`plan.standing.${state}`, { pages: count('page', pages) }) },
    progress,
    place:
      over > 0
        ? t('plan.card.placeOver', { ...place, over: t('plan.card.over', { days: count('day', over) }) })
        : t('plan.card.place', { ...place, date: i18n.dateWith(planDate(planLastDay(plan)), FULL_DATE) }),
    share: plan.today && {
      label: t('plan.card.today'),
      text: t('plan.card.share', {
        pages: count('page', plan.today.pages),
        range: planRangeLabel(plan.today.from, plan.today.to),
      }),
    },
    sittings: sittings.map((sitting, index) => {
      const { prayer, from, to, ayahs, minutes, done } = sitting;
      return {
        prayer,
        title: t('plan.sitting.after', { prayer: i18n.prayer(prayer) }),
        time: times ? i18n.time(times[prayer]) : '',
        next: index === next ? t('plan.sitting.next') : '',
        detail: t('plan.sitting.detail', {
          range: planRangeLabel(from, to),
          ayahs: count('ayah', ayahs),
          minutes: number(minutes),
        }),
        done,
        tick: t(done ? 'plan.sitting.untick' : 'plan.sitting.tick'),
        opens: planOpenAt(plan, sitting),
      };
    }),
    note: isDone
      ? { done: true, text: t('plan.note.done') }
      : state === 'behind'
        ? { done: false, text: t('plan.note.behind') }
        : null,
    week: planWeek(plan, day).map((each) => {
      const date = planDate(each.day);
      const spoken = i18n.dateWith(date, { weekday: 'long', day: 'numeric', month: 'long' });
      return {
        day: each.day,
        letter: i18n.dateWith(date, { weekday: 'narrow' }),
        label: t(each.read ? 'plan.card.weekRead' : 'plan.card.weekNotRead', { date: spoken }),
        read: each.read,
        today: each.today,
      };
    }),
  };
}

function ownBody(plan: OwnPlan, moment: PlanMoment, i18n: I18n): OwnBody {
  const { t, number } = i18n;
  const { page, juz, progress } = planPlace(plan);
  return {
    title: planGoOnLine(plan, i18n),
    progress,
    place: t('plan.own.place', {
      page: number(page),
      pages: number(PAGE_COUNT),
      juz: number(juz),
      when: planWhenLine(plan.when, i18n),
    }),
    read: ownReadLine(plan, moment, i18n),
    opens: planPlaceOf(plan, moment.day),
    count: ownCount(plan, i18n),
    log: plan.log
      .slice(-LOG_SHOWN)
      .reverse()
      .map((entry) => ({
        key: String(entry.from),
        when: planSittingWhen(entry, moment.day, i18n),
        range: planRangeLabel(entry.from, entry.to),
      })),
    none: plan.log.length === 0 ? t('plan.own.none') : '',
  };
}
