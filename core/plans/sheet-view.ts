import type { Settings } from '@/core/document/document';
import { planDate, planDayOf } from '@/core/document/plan';
import { PLAN_GOALS, PLAN_WHENS, type PlanGoal, type PlanWhen } from '@/core/document/plan-terms';
import type { QuranPlan, Reading } from '@/core/document/reading';
import type { ReadingColor } from '@/core/document/terms';
import { reckoningOf } from '@/core/masjid/reckoning';
import type { Reckoning } from '@/core/prayer/hijri';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import { tabReading, tabReadings } from '@/core/quran-tab/readings';
import { MONTH_DAY } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { type RemindView, remindView } from './card';
import { readingPosition, type SheetChoice } from './choice';
import { planFor, readingsWithoutPlan } from './list';
import { type PacedChoice, planLive, planRangeLabel, planSummary, ramadanAhead } from './paced';

// Texts and options of the sheet that makes or changes a plan.

type Option<Value> = { value: Value; label: string; note?: string };

export type PlanSheetView = {
  title: string;
  lead: string;
  save: string;
  /** "" if there is no plan to end. */
  end: string;
  readings: { id: string; name: string; color: ReadingColor; chosen: boolean; taken: string }[];
  readingsNote: string;
  kinds: Option<QuranPlan['kind']>[];
  kindNote: string;
  paced: {
    goals: Option<PlanGoal>[];
    prayers: Option<FardPrayer>[];
    prayersNote: string;
    keepOne: string;
    /** For a khatmah of thirty days, while Ramadan is ahead. */
    starts: { options: Option<'today' | 'later'>[]; value: 'today' | 'later'; later: number } | null;
  };
  own: { whens: Option<PlanWhen>[]; note: string };
  begins: { options: Option<PacedChoice['from']>[]; value: PacedChoice['from'] };
  sum: { title: string; detail: string };
  remind: RemindView;
};

export function planSheetView(
  reading: string,
  choice: SheetChoice,
  now: Date,
  settings: Settings,
  i18n: I18n,
): PlanSheetView {
  const { t } = i18n;
  const today = planDayOf(now);
  const current = planFor(settings, reading);
  const readings = tabReadings(settings, i18n);
  const active = tabReading(settings, i18n);
  const { paced, kind, when } = choice;
  const begin = paced.from === 'keep' && !planLive(current) ? 'here' : paced.from;
  const chosen = readings.find(({ id }) => id === choice.reading) ?? active;
  const isMonth = paced.goal === 'month';
  return {
    title: t('plan.sheet.title'),
    lead: t('plan.sheet.sub.many'),
    save: t(current ? 'plan.sheet.save' : 'plan.sheet.start'),
    end: current ? t('plan.sheet.end') : '',
    readings: [active, ...readings.filter(({ id }) => id !== active.id)].map(({ id, name, color }) => ({
      id,
      name,
      color,
      chosen: id === choice.reading,
      taken: id !== reading && planFor(settings, id) ? t('plan.sheet.for.taken') : '',
    })),
    readingsNote: readingsNote(readings, current, settings, i18n),
    kinds: (['paced', 'own'] as const).map((value) => ({ value, label: t(`plan.kind.${value}`) })),
    kindNote: t(`plan.kind.${kind}.note`),
    paced: {
      goals: PLAN_GOALS.map((value) => ({
        value,
        label: t(`plan.goal.${value}`),
        ...(value === 'month' && { note: t('plan.goal.month.note') }),
      })),
      prayers: FARD.map((value) => ({ value, label: i18n.prayer(value) })),
      prayersNote: t(isMonth ? 'plan.sheet.after.ramadan' : 'plan.sheet.after.note'),
      keepOne: paced.after.length === 1 ? t('plan.toast.keepOne') : '',
      starts: isMonth ? startsOf(paced, today, settings, i18n) : null,
    },
    own: {
      whens: PLAN_WHENS.map((value) => ({
        value,
        label: t(value === 'any' || value === 'qiyam' ? `plan.sheet.time.${value}` : `plan.when.${value}`),
      })),
      note: t('plan.sheet.time.note'),
    },
    begins: {
      value: begin,
      options: [
        ...(planLive(current) ? [{ value: 'keep' as const, label: t('plan.sheet.begin.keep') }] : []),
        {
          value: 'here',
          label:
            readings.length > 1
              ? t('plan.sheet.begin.hereNamed', { name: chosen.name })
              : t('plan.sheet.begin.here'),
        },
        { value: 'start', label: t('plan.sheet.begin.start') },
      ],
    },
    sum: summaryOf(
      current,
      choice,
      today,
      readingPosition(settings, choice, i18n),
      reckoningOf(settings),
      i18n,
    ),
    remind: remindView({ kind, remind: choice.remind, when, after: paced.after }, i18n),
  };
}

function readingsNote(
  readings: readonly Reading[],
  current: QuranPlan | null,
  settings: Settings,
  { t }: I18n,
): string {
  if (readings.length === 1) return t('plan.sheet.for.one');
  return current && readingsWithoutPlan(settings, readings).length > 0 ? t('plan.sheet.for.move') : '';
}

function startsOf(
  { startDay }: PacedChoice,
  today: number,
  settings: Settings,
  i18n: I18n,
): PlanSheetView['paced']['starts'] {
  const ramadan = ramadanAhead(planDate(today), reckoningOf(settings));
  const later = ramadan ? planDayOf(ramadan) : startDay;
  if (later <= today) return null;
  const date = i18n.dateWith(planDate(later), MONTH_DAY);
  return {
    value: startDay > today ? 'later' : 'today',
    later,
    options: [
      { value: 'today', label: i18n.t('plan.sheet.starts.today') },
      { value: 'later', label: i18n.t('plan.sheet.starts.ramadan', { date }) },
    ],
  };
}

/** How much reading a day the choice means. */
function summaryOf(
  current: QuranPlan | null,
  { kind, paced, when }: SheetChoice,
  today: number,
  here: number,
  reckoning: Reckoning,
  i18n: I18n,
) {
  const { t, count, number } = i18n;
  const keeps = paced.from === 'keep' && planLive(current);
  if (kind === 'own') {
    const from = keeps ? current.pos : paced.from === 'start' ? 0 : here;
    return {
      title: t('plan.sheet.sum.own'),
      detail: t('plan.sheet.sum.ownDetail', {
        place: planRangeLabel(from, from),
        when: t(`plan.when.${when}.inline`),
      }),
    };
  }
  const sum =
    current?.kind === 'paced'
      ? planSummary(current, paced, today, here, reckoning)
      : planSummary(
          null,
          keeps ? { ...paced, from: 'here' } : paced,
          today,
          keeps ? current.pos : here,
          reckoning,
        );
  return {
    title: t('plan.sheet.sum.pages', { pages: count('page', sum.pages) }),
    detail: t('plan.sheet.sum.detail', {
      sittings: count('sitting', sum.sittings),
      minutes: number(sum.minutes),
      place: planRangeLabel(sum.startIdx, sum.startIdx),
      date: i18n.dateWith(planDate(sum.lastDay), { day: 'numeric', month: 'short', year: 'numeric' }),
    }),
  };
}
