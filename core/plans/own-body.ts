import type { OwnPlan } from '@/core/document/reading';
import { type AyahRef, PAGE_COUNT } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';
import { ownReadLine } from './deck-row';
import { ownPages, type PlanMoment, planPlaceOf } from './due';
import { planGoOnLine, planSittingWhen, planWhenLine } from './lines';
import { planPlace, planRangeLabel } from './paced';
import type { Progress } from './paced-body';

// Texts of a plan at the user's own pace on its card.

export type OwnBody = Progress & {
  /** What was read for this time of day. */
  read: string;
  opens: AyahRef;
  count: string;
  log: { key: string; when: string; range: string }[];
  none: string;
};

const LOG_SHOWN = 5;

export const ownCount = (plan: OwnPlan, i18n: I18n) =>
  plan.log.length === 0
    ? ''
    : i18n.t('plan.own.readCount', {
        sittings: i18n.count('sitting', plan.log.length),
        pages: i18n.count('page', ownPages(plan)),
      });

export function ownBody(plan: OwnPlan, moment: PlanMoment, i18n: I18n): OwnBody {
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
