import type { Settings } from '@/core/document/document';
import { planPeriod } from '@/core/document/plan';
import type { OwnPlan } from '@/core/document/reading';
import { withPlanChange } from '@/core/document/updaters';
import { clamp } from '@/core/numbers';
import { SURAHS } from '@/core/quran/surahs';
import { AYAH_COUNT, ayahAt, pageOf } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import { ownLog, ownLogTargets } from './due';
import { planSittingWhen } from './lines';
import { planFor } from './list';
import { planMoment } from './moment';
import { planRangeLabel } from './paced';

type LogSheetView = {
  from: string;
  /** The ayah up to which the sitting goes, counted from the beginning of the Quran. */
  end: number;
  to: string;
  targets: { value: number; label: string }[];
  less: boolean;
  more: boolean;
  range: string;
  sum: string;
  when: string;
};

export function ownPlanOf(settings: Settings, reading: string): OwnPlan | null {
  const plan = planFor(settings, reading);
  return plan?.kind === 'own' ? plan : null;
}

/** The sheet that logs a sitting read without the app, up to an ayah. By default up to the end of the surah. */
export function logSheetView(
  reading: string,
  chosen: number | null,
  now: Date,
  settings: Settings,
  i18n: I18n,
): LogSheetView | null {
  const plan = ownPlanOf(settings, reading);
  if (!plan || plan.pos >= AYAH_COUNT) return null;
  const { t, count } = i18n;
  const { pos } = plan;
  const { surahEnd, pageEnd } = ownLogTargets(plan);
  const end = logEnd(pos, chosen ?? surahEnd);
  const pages = pageAt(end) - pageAt(pos) + 1;
  const { day, times } = planMoment(now, settings);
  const when = planSittingWhen({ ...planPeriod(now, times), from: pos, to: end, ts: 0 }, day, i18n);
  const surah = SURAHS[ayahAt(pos).surah - 1].name;
  return {
    from: planRangeLabel(pos, pos),
    end,
    to: planRangeLabel(end, end),
    targets: [
      { value: surahEnd, label: t('plan.log.surahEnd', { surah }) },
      ...(pageEnd === null ? [] : [{ value: pageEnd, label: t('plan.log.pageEnd') }]),
    ],
    less: end > pos,
    more: end < AYAH_COUNT - 1,
    range: planRangeLabel(pos, end),
    sum: t('plan.log.sum', { when, ayahs: count('ayah', end - pos + 1), pages: count('page', pages) }),
    when,
  };
}

/** Logs a sitting up to an ayah. */
export const withSitting = (settings: Settings, reading: string, end: number, now: Date): Settings =>
  withPlanChange(settings, reading, (plan) =>
    plan.kind === 'own' ? ownLog(plan, end, now, planMoment(now, settings).times) : plan,
  );

/** Takes a logged sitting back, unless the plan has moved on since. */
export const withoutSitting = (settings: Settings, before: OwnPlan, end: number): Settings =>
  withPlanChange(settings, before.reading, (plan) =>
    plan.kind === 'own' && plan.pos === end + 1 ? { ...plan, pos: before.pos, log: before.log } : plan,
  );

const logEnd = (from: number, chosen: number) => clamp(chosen, from, AYAH_COUNT - 1);
const pageAt = (index: number) => pageOf(ayahAt(index).surah, ayahAt(index).ayah);
