import type { Settings } from '@/core/document/document';
import { COMPANION_LEVELS, type CompanionLevel } from '@/core/document/terms';
import type { I18n } from '@/core/text/i18n';
import { countingFasts, fastCountYear } from './fast-count';
import { companionLevel } from './level';
import type { QuestionChoice } from './lines';

export type CompanionSettingsView = {
  title: string;
  lead: string;
  level: QuestionChoice<CompanionLevel>[];
  fasts: { heading: string; choices: QuestionChoice<boolean>[] };
  note: string;
};

/** How much the companion says, and whether it counts the fasts of a Ramadan. */
export function companionSettingsView(now: Date, settings: Settings, i18n: I18n): CompanionSettingsView {
  const { t } = i18n;
  const chosen = companionLevel(now, settings);
  const year = fastCountYear(now, settings);
  const counting = countingFasts(settings, year);
  return {
    title: t('companion.level.title'),
    lead: t('companion.level.lead'),
    level: levelChoices(chosen, i18n),
    fasts: {
      heading: t('companion.settings.fastsHeading', {
        heading: t('fast.ask.title'),
        year: t('companion.settings.year', { year }),
      }),
      choices: [
        { value: true, label: t('fast.ask.yes'), help: t('fast.ask.yes.help'), selected: counting },
        { value: false, label: t('fast.ask.no'), selected: !counting },
      ],
    },
    note: t('companion.level.note'),
  };
}

export const levelChoices = (chosen: CompanionLevel, { t }: I18n): QuestionChoice<CompanionLevel>[] =>
  COMPANION_LEVELS.map((value) => ({
    value,
    label: t(`companion.level.${value}`),
    help: t(`companion.level.${value}.help`),
    selected: value === chosen,
  }));

export function companionSettingsValue(now: Date, settings: Settings, { t }: I18n): string {
  const level = t(`companion.level.${companionLevel(now, settings)}`);
  return countingFasts(settings, fastCountYear(now, settings))
    ? t('companion.settings.valueFasts', { level })
    : level;
}
