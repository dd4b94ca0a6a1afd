import { settingsField, subfield } from '@/core/document/settings-fields';
import { HIFZ_HINTS, HIFZ_REPEATS_MAX, HIFZ_TERMS } from '@/core/document/terms';
import { choiceRow, type RowsContext, type SettingsRow, toggleRow } from '@/core/settings/rows';

export function hifzRows({ i18n }: RowsContext): SettingsRow[] {
  const { t } = i18n;
  const hifz = settingsField('hifz');
  const flag = (
    id: string,
    key: 'talqin' | 'haptics' | 'breathGroups' | 'showMeaning',
    text: 'talqin' | 'haptics' | 'breaths' | 'meaning',
  ) =>
    toggleRow({
      id,
      label: t(`settings.hifz.${text}`),
      help: t(`settings.hifz.${text}.help`),
      field: subfield(hifz, key),
    });
  const count = (id: string, key: 'newAyahs' | 'repeats', max: number): SettingsRow => ({
    id,
    kind: 'number',
    label: t(`settings.hifz.${key}`),
    help: t(`settings.hifz.${key}.help`),
    min: 1,
    max,
    step: 1,
    text: (value) => i18n.number(value),
    ...subfield(hifz, key),
  });
  return [
    choiceRow({
      id: 'hifzHint',
      label: t('settings.hifz.hint'),
      help: (settings) => t(`settings.hifz.hint.help.${settings.hifz.hint}`),
      field: subfield(hifz, 'hint'),
      offers: HIFZ_HINTS,
      text: (hint) => t(`settings.hifz.hint.${hint}`),
    }),
    flag('hifzTalqin', 'talqin', 'talqin'),
    flag('hifzHaptics', 'haptics', 'haptics'),
    {
      ...count('hifzNewAyahs', 'newAyahs', 20),
      // A lesson of a page, or of half a page, isn't counted in ayahs.
      shown: (settings) => settings.hifz.lessonUnit === 'ayah',
    },
    choiceRow({
      id: 'hifzTerms',
      label: t('settings.hifz.terms'),
      help: t('settings.hifz.terms.help'),
      field: subfield(hifz, 'terms'),
      offers: HIFZ_TERMS,
      text: (terms) => t(`settings.hifz.terms.${terms}`),
    }),
    count('hifzRepeats', 'repeats', HIFZ_REPEATS_MAX),
    flag('hifzBreaths', 'breathGroups', 'breaths'),
    flag('hifzMeaning', 'showMeaning', 'meaning'),
    toggleRow({
      id: 'hifzOpeningAyah',
      label: t('settings.hifz.openingAyah'),
      help: t('settings.hifz.openingAyah.help'),
      field: subfield(subfield(hifz, 'opening'), 'dua'),
    }),
  ];
}

export function listenerRows({ i18n }: RowsContext): SettingsRow[] {
  const { t } = i18n;
  const listener = settingsField('listener');
  return [
    {
      id: 'stallSeconds',
      kind: 'number',
      label: t('settings.listener.stall'),
      help: t('settings.listener.stall.help'),
      min: 2,
      max: 10,
      step: 0.5,
      text: (n) => t('settings.secondsValue', { n }),
      ...subfield(listener, 'stallSeconds'),
    },
    toggleRow({
      id: 'listenerEngine',
      label: t('settings.listener.engine'),
      help: t('settings.listener.engine.help'),
      field: subfield(listener, 'showEngine'),
    }),
  ];
}
