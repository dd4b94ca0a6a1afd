import type { I18n } from '@/core/text/i18n';
import { isBuiltInText } from './built-in-texts';
import type { QuranLayer, QuranPack } from './terms';

/** The name of a text or a voice. What a catalog added has only the name that came with it. */
export function contentName(item: QuranLayer | QuranPack, i18n: I18n): string {
  const { t } = i18n;
  if ('voice' in item) {
    return item.kind === 'translation' ? `${spokenLanguage(item, i18n)} · ${item.voice}` : item.voice;
  }
  const { id, name } = item;
  return isBuiltInText(id) && id !== 'ar-tajweed' ? t(`quran.layer.${id}`) : name;
}

/** The language in which a voice reads the translation. */
export const spokenLanguage = ({ language }: QuranPack, { t }: I18n): string =>
  language === 'ur' ? t('player.reciter.language.ur') : language;
