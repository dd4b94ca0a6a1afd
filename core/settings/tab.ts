import type { Settings } from '@/core/document/document';
import { placeLabel } from '@/core/home/calculation';
import { masjidName } from '@/core/masjid/in-force';
import { asrChoiceOf } from '@/core/prayer/asr';
import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import type { ScreenId } from './screens';

/** A row of the settings tab, which leads to the other settings screens. */
export type SettingsTabRow = {
  id: string;
  icon:
    | 'pin'
    | 'bell'
    | 'masjid'
    | 'stage'
    | 'quran'
    | 'mic'
    | 'calendar'
    | 'gear'
    | 'download'
    | 'link'
    | 'info';
  label: string;
  sub: string;
  open:
    | { screen: ScreenId }
    | { sheet: 'calc' }
    | { route: '/location' | '/downloads' }
    | { place: '/masjid' };
};
type SettingsTabGroup = { id: string; title: string; rows: SettingsTabRow[] };

export function settingsGroups(settings: Settings, i18n: I18n, now: Date): SettingsTabGroup[] {
  const { t } = i18n;
  const screen = (
    id: string,
    icon: SettingsTabRow['icon'],
    opens: ScreenId,
    label: TextKey,
    sub: TextKey,
  ): SettingsTabRow => ({ id, icon, label: t(label), sub: t(sub), open: { screen: opens } });

  const prayer: SettingsTabRow[] = [
    {
      id: 'place',
      icon: 'pin',
      label: t('settingsR3.place'),
      sub: placeLine(settings, i18n),
      open: settings.setupComplete ? { sheet: 'calc' } : { route: '/location' },
    },
    screen('adhan', 'bell', 'adhan', 'settings.group.adhan', 'settingsR3.adhan.sub'),
    {
      id: 'masjid',
      icon: 'masjid',
      label: t('settingsR3.masjid'),
      sub: (settings.setupComplete && masjidName(settings, now)) || t('settingsR3.masjid.none'),
      open: { place: '/masjid' },
    },
  ];
  const homeQuran = [
    screen('home', 'stage', 'ambient', 'settingsR3.home', 'settingsR3.home.sub'),
    screen('quran', 'quran', 'quran', 'settings.group.quran', 'settingsR3.quran.sub'),
    screen('hifz', 'mic', 'hifz', 'settings.group.hifz', 'settingsR3.hifz.sub'),
    screen('calendar', 'calendar', 'calendar', 'settingsR3.calendar', 'settingsR3.calendar.sub'),
  ];
  const device: SettingsTabRow[] = [
    screen('display', 'gear', 'display', 'settings.group.display', 'settingsR3.display.sub'),
    {
      id: 'downloads',
      icon: 'download',
      label: t('settingsR3.downloads'),
      sub: t('settingsR3.downloads.sub'),
      open: { route: '/downloads' },
    },
    screen('backup', 'link', 'backup', 'settingsR3.backup', 'settingsR3.backup.sub'),
    screen('about', 'info', 'about', 'settingsR3.about', 'settingsR3.about.sub'),
  ];
  return [
    { id: 'prayer', title: t('settingsR3.group.prayer'), rows: prayer },
    { id: 'homeQuran', title: t('settingsR3.group.homeQuran'), rows: homeQuran },
    { id: 'device', title: t('settingsR3.group.device'), rows: device },
  ];
}

/** Names the method and the school as the sheet does that the row opens. */
const placeLine = (settings: Settings, i18n: I18n): string =>
  settings.setupComplete
    ? i18n.t('settingsR3.place.value', {
        place: placeLabel(settings, i18n),
        method: i18n.t(`home.calc.method.${settings.method}`),
        school: i18n.t(`home.calc.school.${asrChoiceOf(settings.school)}`),
      })
    : i18n.t('settingsR3.place.notSet');
