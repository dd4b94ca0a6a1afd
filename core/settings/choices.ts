import type { Settings } from '@/core/document/document';
import { IQAMAH_AFTER_MAX, IQAMAH_STEP_MINUTES } from '@/core/document/masjid-terms';
import { type Field, settingsField, subfield } from '@/core/document/settings-fields';
import { toCalcSettings } from '@/core/document/updaters';
import { iqamahRuleAt } from '@/core/masjid/day';
import { iqamahWarner } from '@/core/masjid/iqamah-warnings';
import { setIqamahRule } from '@/core/masjid/marks';
import { todayAt } from '@/core/prayer/civil-date';
import { DELAY_STEP_MINUTES, maxAdhanDelays } from '@/core/prayer/context';
import type { FardPrayer } from '@/core/prayer/terms';
import { minutesLabel } from '@/core/text/date-forms';
import { adhanTiming, type RowsContext, rowHelp, type SettingsRow } from './rows';

// The lists from which the user chooses a setting's value.

export type Choice = {
  key: string;
  label: string;
  selected: boolean;
  set: (settings: Settings) => Settings;
  /** Opens the screen for choosing a time. */
  asksTime?: true;
  warning?: string;
};
type ChoiceList = { title: string; help?: string; choices: Choice[] };

/** Null if the row's value isn't chosen from a list. */
export function rowChoices(context: RowsContext, row: SettingsRow, settings: Settings): ChoiceList | null {
  const { t } = context.i18n;
  switch (row.kind) {
    case 'options':
      return {
        title: row.label,
        help: rowHelp(row, settings),
        choices: row.options.map(({ value, label }) => ({
          key: value,
          label,
          selected: value === row.get(settings),
          set: (now) => row.set(now, value),
        })),
      };
    case 'adhan':
      return {
        title: row.label,
        help: context.device === 'phone' ? t('settings.adhan.timing.help') : undefined,
        choices: adhanChoices(context, row.prayer, settings),
      };
    case 'iqamah':
      return { title: row.label, choices: iqamahChoices(context, row.prayer, settings) };
    default:
      return null;
  }
}

function adhanChoices({ i18n, now }: RowsContext, prayer: FardPrayer, settings: Settings): Choice[] {
  const enabled = subfield(subfield(settingsField('adhan'), 'enabled'), prayer);
  const delay = subfield(subfield(settingsField('adhan'), 'delayMinutes'), prayer);
  const isOn = enabled.get(settings);
  const delays = steps(0, longestDelay(settings, prayer, now()), DELAY_STEP_MINUTES);
  return [
    {
      key: 'off',
      label: i18n.t('settings.adhan.off'),
      selected: !isOn,
      set: (now) => enabled.set(now, false),
    },
    ...delays.map((minutes) => ({
      key: String(minutes),
      label: adhanTiming(i18n, minutes),
      selected: isOn && delay.get(settings) === minutes,
      set: (now: Settings) => delay.set(enabled.set(now, true), minutes),
    })),
  ];
}

/** The longest delay of the adhan that leaves time to pray on every day of the year. 0 if some day has no times. */
function longestDelay(settings: Settings, prayer: FardPrayer, now: Date): number {
  try {
    return maxAdhanDelays(toCalcSettings(settings), todayAt(now, settings))[prayer];
  } catch {
    return 0;
  }
}

function iqamahChoices({ i18n, now }: RowsContext, prayer: FardPrayer, settings: Settings): Choice[] {
  const { t } = i18n;
  const rule = iqamahRuleAt(now(), settings, prayer);
  const after = steps(IQAMAH_STEP_MINUTES, IQAMAH_AFTER_MAX, IQAMAH_STEP_MINUTES);
  return [
    {
      key: 'off',
      label: t('settings.iqamah.off'),
      selected: rule.mode === 'off',
      set: (settings) => fixedIqamahField(prayer, now).set(settings, null),
    },
    ...after.map((minutes) => ({
      key: String(minutes),
      label: t('settings.iqamah.after', { minutes }),
      selected: rule.mode === 'after' && rule.minutes === minutes,
      set: (settings: Settings) => setIqamahRule(settings, prayer, { mode: 'after', minutes }, now()),
    })),
    {
      key: 'at',
      label:
        rule.mode === 'at'
          ? t('settings.iqamah.at', { time: minutesLabel(i18n, rule.minutes) })
          : t('settings.iqamah.fixed'),
      selected: rule.mode === 'at',
      set: (settings) => settings,
      asksTime: true,
      warning: iqamahWarner(settings, now(), i18n)(prayer, rule),
    },
  ];
}

/** A prayer's fixed iqamah as a minute of the day. Setting null switches it off. */
export const fixedIqamahField = (prayer: FardPrayer, now: () => Date): Field<number | null> => ({
  get: (settings) => {
    const { mode, minutes } = iqamahRuleAt(now(), settings, prayer);
    return mode === 'at' ? minutes : null;
  },
  set: (settings, minutes) =>
    setIqamahRule(
      settings,
      prayer,
      minutes === null ? { ...settings.masjid.iqamah[prayer], mode: 'off' } : { mode: 'at', minutes },
      now(),
    ),
});

const steps = (from: number, to: number, step: number) =>
  Array.from({ length: Math.floor((to - from) / step) + 1 }, (_, n) => from + n * step);
