import { planDate, planNextSitting, planSittings } from '@/core/document/plan';
import type { PacedPlan } from '@/core/document/reading';
import { type AyahRef, PAGE_COUNT } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import type { PlanMoment } from './due';
import {
  planDays,
  planLastDay,
  planOpenAt,
  planPlace,
  planRangeLabel,
  planStanding,
  planWeek,
} from './paced';

// Texts of a paced plan on its card: today's share, its sittings and the week.

export type Progress = { title: string; progress: number; place: string };

export type PacedBody = Progress & {
  standing: { state: 'on' | 'ahead' | 'behind'; text: string };
  share: { label: string; text: string } | null;
  sittings: SittingRow[];
  note: { done: boolean; text: string } | null;
  week: { day: number; letter: string; label: string; read: boolean; today: boolean }[];
};

/** A part of today's share, read after one prayer. */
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

export const FULL_DATE = { day: 'numeric', month: 'short', year: 'numeric' } as const;

export function pacedBody(plan: PacedPlan, { day, times }: PlanMoment, i18n: I18n): PacedBody {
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
