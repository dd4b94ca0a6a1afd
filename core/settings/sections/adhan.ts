import { adhanSoundSummary } from '@/core/adhan/sound-view';
import { at, part } from '@/core/document/parts';
import { ADHAN_STYLES, ADHAN_VOLUME_OPTIONS, ADHAN_WORDS, DUA_MODES } from '@/core/document/terms';
import { FARD } from '@/core/prayer/terms';
import {
  options,
  type RowsContext,
  type SettingsActions,
  type SettingsRow,
  toggle,
} from '@/core/settings/rows';

export function adhanRows({ i18n, device, idleShows }: RowsContext, actions: SettingsActions): SettingsRow[] {
  const { t } = i18n;
  const adhan = part('adhan');
  const idle = idleShows === 'screensaver' ? 'screensaver' : 'artMode';
  return [
    options({
      id: 'style',
      label: t(device === 'phone' ? 'settingsR3.adhan.voice' : 'settings.style'),
      help: (settings) => t(`settings.style.help.${settings.adhan.style}`),
      field: at(adhan, 'style'),
      offers: ADHAN_STYLES,
      text: (style) => t(`settings.style.${style}`),
    }),
    options({
      id: 'adhanVolume',
      label: t('settings.adhanVolume'),
      help: t('settings.adhanVolume.help'),
      field: at(adhan, 'volume'),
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
    options({
      id: 'adhanWords',
      label: t('settings.adhanWords'),
      help: t('settings.adhanWords.help'),
      field: at(adhan, 'words'),
      offers: ADHAN_WORDS,
      text: (words) => t(`settings.adhanWords.${words}`),
    }),
    toggle({
      id: 'adhanTranslit',
      label: t('settings.adhanTranslit'),
      help: t('settings.adhanTranslit.help'),
      field: at(adhan, 'transliteration'),
    }),
    options({
      id: 'dua',
      label: t('settings.dua'),
      help: t('settings.dua.help'),
      field: at(adhan, 'dua'),
      offers: DUA_MODES,
      text: (mode) => t(`settings.dua.${mode}`),
    }),
    toggle({
      id: 'artMode',
      label: t(`settings.adhan.${idle}`),
      help: t(`settings.adhan.${idle}.help`),
      field: at(adhan, 'artMode'),
      shown: () => Boolean(idleShows),
      only: 'tv',
    }),
    toggle({
      id: 'windowNotice',
      label: t('settings.adhan.windowNotice'),
      help: t('settings.adhan.windowNotice.help'),
      field: at(adhan, 'windowNotice'),
      only: 'phone',
    }),
    toggle({
      id: 'adhanInCar',
      label: t('settings.adhan.inCar'),
      help: t('settings.adhan.inCar.help'),
      field: at(adhan, 'inCar'),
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
