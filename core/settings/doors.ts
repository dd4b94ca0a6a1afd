import { companionSettingsValue } from '@/core/companion/settings-view';
import { reciterPack } from '@/core/content/list';
import { updateValue } from '@/core/content/update-view';
import type { UpdateState } from '@/core/content/updates';
import type { Settings } from '@/core/document/document';
import { sourceName } from '@/core/settings/sections/quran';
import { WEB_DOMAIN } from '@/core/text/addresses';
import type { I18n } from '@/core/text/i18n';
import type { Door } from './screens';

export type DoorSheet = 'companion' | 'reading' | 'reciter' | 'hifzSetup';

type DoorView = {
  title: string;
  sub?: string;
  value?: string;
  /** What a press opens. Without it the line only shows a fact. */
  opens?:
    | { sheet: DoorSheet }
    | { route: '/car' | '/log' | '/settings/masjid' }
    | { link: string }
    | 'update'
    | 'afresh';
};

type DoorInput = {
  settings: Settings;
  i18n: I18n;
  now: Date;
  version: { name: string; code: number };
  update: UpdateState;
};

/** Texts of a settings row that opens something else, and what it opens. */
export function doorView(door: Door, { settings, i18n, now, version, update }: DoorInput): DoorView {
  const { t } = i18n;
  switch (door) {
    case 'masjidTimes':
      return {
        title: t('settingsR3.masjidTimes'),
        sub: t('settingsR3.masjidTimes.sub'),
        opens: { route: '/settings/masjid' },
      };
    case 'companion':
      return {
        title: t('companion.settings.label'),
        value: companionSettingsValue(now, settings, i18n),
        opens: { sheet: 'companion' },
      };
    case 'reading':
      return {
        title: t('settingsR3.quran.group.reading'),
        sub: t('glue.settings.reading.sub'),
        opens: { sheet: 'reading' },
      };
    case 'reciter':
      return {
        title: t('settingsR3.quran.reciter'),
        value: reciterPack(settings.quran.reciter).voice,
        opens: { sheet: 'reciter' },
      };
    case 'hifzSetup':
      return {
        title: t('settingsR3.hifz.yours'),
        sub: hifzLine(settings, i18n),
        opens: { sheet: 'hifzSetup' },
      };
    case 'car':
      return { title: t('car.title'), sub: t('settingsR3.quran.car.sub'), opens: { route: '/car' } };
    case 'clock':
      return { title: t('settingsR3.display.clock'), value: t(`settingsR3.display.clock.${i18n.clock}`) };
    case 'version':
      return {
        title: t('settingsR3.about.version'),
        value: version.code
          ? t('settingsR3.about.versionValue', { version: version.name, code: i18n.number(version.code) })
          : version.name,
      };
    case 'update':
      return {
        title: t('settingsR3.about.check'),
        value: updateValue(update, version.name, i18n),
        opens: 'update',
      };
    case 'privacy':
      return {
        title: t('settingsR3.about.privacy'),
        sub: t('settingsR3.about.privacy.help'),
        opens: { link: `https://${WEB_DOMAIN}/privacy` },
      };
    case 'sources': {
      const texts = t('settings.system.about.help', {
        arabic: sourceName('ar'),
        translation: sourceName('en'),
      });
      const data = t('about.credits.phone', { city: t('city.credit'), names: t('names.credit') });
      return { title: t('settingsR3.about.sources'), sub: `${texts} ${data}` };
    }
    case 'website':
      return { title: t('settings.website'), opens: { link: `https://${WEB_DOMAIN}` } };
    case 'log':
      return { title: t('more.log'), sub: t('settingsR3.about.log.help'), opens: { route: '/log' } };
    case 'backupPhone':
      return { title: t('settingsR3.backup.phone'), sub: t('settingsR3.backup.phone.help') };
    case 'afresh':
      return { title: t('settingsR3.afresh'), sub: t('settingsR3.afresh.help'), opens: 'afresh' };
  }
}

function hifzLine({ hifz }: Settings, { t, count }: I18n): string {
  const { who, lessonUnit, newAyahs } = hifz;
  const ayahs = lessonUnit === 'ayah' ? count('ayah', newAyahs) : t(`settingsR3.hifz.unit.${lessonUnit}`);
  return t('settingsR3.hifz.yours.value', { who: t(`settingsR3.hifz.who.${who}`), ayahs });
}
