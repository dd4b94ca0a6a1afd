import { adhanSoundSummary } from '@/core/adhan/sound-view';
import { settingsField, subfield } from '@/core/document/settings-fields';
import { ADHAN_STYLES, ADHAN_VOLUME_OPTIONS, ADHAN_WORDS, DUA_MODES } from '@/core/document/terms';
import { FARD } from '@/core/prayer/terms';
import {
  choiceRow,
  type RowsContext,
  type SettingsActions,
  type SettingsRow,
  toggleRow,
} from '@/core/settings/rows';

export function adhanRows({ i18n, device, idleShows }: RowsContext, actions: SettingsActions): SettingsRow[] {
  const { t } = i18n;
  const adhan = settingsField('adhan');
  const idle = idleShows === 'screensaver' ? 'screensaver' : 'artMode';
  return [
    choiceRow({
      id: 'style',
      label: t(device === 'phone' ? 'settingsR3.adhan.voice' : 'settings.style'),
      help: ({ adhan }) => {
        const voice = t(`settings.style.help.${adhan.style}`);
        return device === 'phone' ? t('settingsR3.adhan.voice.help', { voice }) : voice;
      },
      field: subfield(adhan, 'style'),
      offers: ADHAN_STYLES,
      text: (style) => t(`settings.style.${style}`),
    }),
    choiceRow({
      id: 'adhanVolume',
      label: t('settings.adhanVolume'),
      help: t('settings.adhanVolume.help'),
      field: subfield(adhan, 'volume'),
      offers: ADHAN_VOLUME_OPTIONS,
      text: (percent) => t('settings.percentValue', { percent }),
      only: 'tv',
    }),
    {
      id: 'adhanSound',
      kind: 'action',
      label: t('settings.adhanSound'),
      value: (settings) => adhanSoundSummary(settings, i18n),
      ok: actions.openAdhanSound,
    },
    ...FARD.map(
      (prayer): SettingsRow => ({
        id: `adhan-${prayer}`,
        kind: 'adhan',
        label: t('settings.adhanFor', { prayer: i18n.prayer(prayer) }),
        prayer,
      }),
    ),
    choiceRow({
      id: 'adhanWords',
      label: t('settings.adhanWords'),
      help: t('settings.adhanWords.help'),
      field: subfield(adhan, 'words'),
      offers: ADHAN_WORDS,
      text: (words) => t(`settings.adhanWords.${words}`),
    }),
    toggleRow({
      id: 'adhanTranslit',
      label: t('settings.adhanTranslit'),
      help: t('settings.adhanTranslit.help'),
      field: subfield(adhan, 'transliteration'),
    }),
    choiceRow({
      id: 'dua',
      label: t('settings.dua'),
      help: t('settings.dua.help'),
      field: subfield(adhan, 'dua'),
      offers: DUA_MODES,
      text: (mode) => t(`settings.dua.${mode}`),
    }),
    toggleRow({
      id: 'artMode',
      label: t(`settings.adhan.${idle}`),
      help: t(`settings.adhan.${idle}.help`),
      field: subfield(adhan, 'artMode'),
      shown: () => Boolean(idleShows),
      only: 'tv',
    }),
    toggleRow({
      id: 'windowNotice',
      label: t('settings.adhan.windowNotice'),
      help: t('settings.adhan.windowNotice.help'),
      field: subfield(adhan, 'windowNotice'),
      only: 'phone',
    }),
    toggleRow({
      id: 'adhanInCar',
      label: t('settings.adhan.inCar'),
      help: t('settings.adhan.inCar.help'),
      field: subfield(adhan, 'inCar'),
      only: 'phone',
    }),
    {
      id: 'testAdhan',
      kind: 'action',
      label: t('settings.testAdhan'),
      help: t('settings.testAdhan.help'),
      value: () => t('settings.testAdhan.value'),
      ok: actions.testAdhan,
    },
    {
      id: 'testFajrAdhan',
      kind: 'action',
      label: t('settings.testFajrAdhan'),
      help: t('settings.testFajrAdhan.help'),
      value: () => t('settings.testAdhan.value'),
      ok: actions.testFajrAdhan,
    },
  ];
}
