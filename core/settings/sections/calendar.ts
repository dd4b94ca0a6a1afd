import type { Settings } from '@/core/document/document';
import { planComplete, planDate, planDayOf } from '@/core/document/plan';
import { field, settingsField, subfield } from '@/core/document/settings-fields';
import { FASTING_REMINDERS } from '@/core/document/terms';
import { toCalcSettings } from '@/core/document/updaters';
import { soonAfter } from '@/core/masjid/iqamah-edit';
import { setTaraweeh } from '@/core/masjid/marks';
import { reckoningOf } from '@/core/masjid/reckoning';
import { planPaceLine } from '@/core/plans/lines';
import { activePlan } from '@/core/plans/list';
import { planDays } from '@/core/plans/paced';
import { hijriDisplayDate } from '@/core/prayer/hijri';
import { HIJRI_ADJUST_LIMIT } from '@/core/prayer/terms';
import {
  choiceRow,
  type RowsContext,
  type SettingsActions,
  type SettingsRow,
  signed,
  toggleRow,
} from '@/core/settings/rows';

export function calendarRows({ i18n, now }: RowsContext): SettingsRow[] {
  const { t } = i18n;
  return [
    {
      id: 'hijriAdjust',
      kind: 'number',
      label: t('settings.calendar.adjust'),
      help: (settings) => {
        const { hijriAtMaghrib } = settings;
        const today = hijriDisplayDate(now(), { ...toCalcSettings(settings), hijriAtMaghrib });
        return t('settings.calendar.adjust.help', { date: i18n.hijri(today, reckoningOf(settings)) });
      },
      min: -HIJRI_ADJUST_LIMIT,
      max: HIJRI_ADJUST_LIMIT,
      step: 1,
      text: (days) => {
        const { sign, size } = signed(days);
        return size
          ? t('calendar.adjustDays', { sign, days: i18n.count('day', size) })
          : t('settings.adjust.none');
      },
      ...settingsField('hijriAdjustDays'),
    },
    toggleRow({
      id: 'hijriMaghrib',
      label: t('settings.calendar.maghrib'),
      help: t('settings.calendar.maghrib.help'),
      field: settingsField('hijriAtMaghrib'),
    }),
    choiceRow({
      id: 'fasting',
      label: t('settings.calendar.fasting'),
      help: t('settings.calendar.fasting.help'),
      field: settingsField('fastingReminders'),
      offers: FASTING_REMINDERS,
      text: (which) => t(`settings.fasting.${which}`),
    }),
  ];
}

export function ramadanRows(context: RowsContext, actions: SettingsActions): SettingsRow[] {
  const { t } = context.i18n;
  return [
    {
      id: 'taraweeh',
      kind: 'time',
      label: t('settings.ramadan.taraweeh'),
      help: t('settings.ramadan.taraweeh.help'),
      first: (settings, now) => soonAfter('isha', settings, now),
      ...field(
        ({ ramadan }) => ramadan.taraweeh,
        (settings, minute) => setTaraweeh(settings, minute, context.now()),
      ),
    },
    {
      id: 'readingPlan',
      kind: 'action',
      label: t('settings.ramadan.goal'),
      help: t('settings.ramadan.plan.help'),
      value: (settings) => planText(context, settings),
      ok: actions.openReadingPlan,
    },
    toggleRow({
      id: 'quranGoal',
      label: t('settings.ramadan.goal'),
      help: t('settings.ramadan.goal.help'),
      field: subfield(settingsField('ramadan'), 'quranGoal'),
      only: 'tv',
    }),
  ];
}

/** Today's state of the reading plan. */
function planText({ i18n, now }: RowsContext, settings: Settings): string {
  const { t } = i18n;
  const plan = activePlan(settings);
  if (!plan) return t('settings.ramadan.plan.none');
  if (planComplete(plan)) return t('settings.ramadan.plan.complete');
  if (plan.kind === 'own') {
    return t('settings.ramadan.plan.own', { when: t(`plan.when.${plan.when}.inline`) });
  }
  const goal = planPaceLine(plan, i18n);
  const { n, of, untilStart } = planDays(plan, planDayOf(now()));
  if (untilStart === 0) return t('settings.ramadan.plan.value', { goal, n, of });
  const date = i18n.dateWith(planDate(plan.startDay), { day: 'numeric', month: 'short' });
  return t('settings.ramadan.plan.waiting', { goal, date });
}
