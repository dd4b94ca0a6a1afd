import type { Settings } from '@/core/document/document';
import { planComplete, planDate, planDayOf, planPeriod, planSittings } from '@/core/document/plan';
import type { QuranPlan, Reading } from '@/core/document/reading';
import { planTimesAt } from '@/core/document/updaters';
import { noticeId, type PlannedNotice } from '@/core/notices/notices';
import { MINUTE_MS } from '@/core/numbers';
import { civilDateAt } from '@/core/prayer/civil-date';
import type { FardPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { ownReadInTime } from './due';
import { planGoOnLine, planRemindOn } from './lines';
import { plansOf } from './list';
import { planRangeLabel, planToday } from './paced';

// Plans the notices that remind of reading plans.

const PLAN_NOTE_AFTER_MINUTES = 20;
/** Today and tomorrow. */
const PLAN_NOTE_DAYS = 2;

type PlanReminders = {
  settings: Settings;
  now: Date;
  notificationsOn: boolean;
  i18n: I18n;
  readings: readonly Reading[];
};

/** A quiet note after each prayer that has something to read. */
export function planReminderNotices(input: PlanReminders): PlannedNotice[] {
  const { settings, now, notificationsOn, i18n, readings } = input;
  if (!settings.setupComplete || !notificationsOn) return [];
  const reminding = plansOf(settings, readings).filter(
    ({ plan }) => planRemindOn(plan) && !planComplete(plan),
  );
  const today = planDayOf(now);
  // In summer isha can be so late that yesterday's note is still to come.
  const days = Array.from({ length: 1 + PLAN_NOTE_DAYS }, (_, i) => today - 1 + i);
  const isRead = (plan: QuranPlan, at: Date) =>
    plan.kind === 'own' &&
    planDayOf(at) === today &&
    ownReadInTime(plan, planPeriod(at, planTimesAt(settings, at)), today) !== null;

  return days.flatMap((day) => {
    const times = planTimesAt(settings, planDate(day));
    if (!times) return [];
    const timeOf = (prayer: FardPrayer) =>
      new Date(Number(times[prayer]) + PLAN_NOTE_AFTER_MINUTES * MINUTE_MS);
    // At midnight a paced plan goes on to its next share.
    const plans = reminding.filter(({ plan }) => plan.kind === 'own' || day >= today);
    return plans.flatMap(({ reading, plan }) =>
      notesOf(plan, day, i18n)
        .map((note) => ({ ...note, at: timeOf(note.prayer) }))
        .filter(({ at }) => at > now && !isRead(plan, at))
        .map(({ at, when, title, body }): PlannedNotice => {
          const who = { name: reading.name, text: body };
          return {
            kind: 'plan',
            id: noticeId('plan', `${reading.id}:${civilDateAt(planDate(day))}:${when}`),
            at,
            title,
            body: reminding.length > 1 ? i18n.t('plan.notice.who', who) : body,
            sound: 'silent',
            silent: true,
          };
        }),
    );
  });
}

/** The reading that a notice reminded of. */
export const planNoticeReading = (id: string): string | null =>
  /^plan:([\w-]{1,40}):\d{4}-\d{2}-\d{2}:[a-z]+$/.exec(id)?.[1] ?? null;

type Note = { prayer: FardPrayer; when: string; title: string; body: string };

function notesOf(plan: QuranPlan, day: number, i18n: I18n): Note[] {
  const { t } = i18n;
  if (plan.kind === 'paced') {
    return planSittings(planToday(plan, day))
      .filter(({ done }) => !done)
      .map(({ prayer, from, to, minutes }) => ({
        prayer,
        when: prayer,
        title: t('plan.notice.paced', { range: planRangeLabel(from, to) }),
        body: t('plan.notice.paced.body', { prayer: i18n.prayer(prayer), minutes }),
      }));
  }
  const { when } = plan;
  if (when === 'any') return [];
  const title = planGoOnLine(plan, i18n);
  return when === 'qiyam'
    ? [{ prayer: 'maghrib', when, title, body: t('plan.notice.qiyam.body') }]
    : [{ prayer: when, when, title, body: t('plan.notice.own.body', { prayer: i18n.prayer(when) }) }];
}
