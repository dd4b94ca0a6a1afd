import type { I18n } from '@/core/text/i18n';
import { isBuiltInText } from './built-in-texts';
import type { QuranLayer, QuranPack } from './terms';

/** The name of a text or a voice. What a catalog added has only the name that came with it. */
export function contentName(item: QuranLayer | QuranPack, { t }: I18n): string {
  if ('voice' in item) return item.voice;
  const { id, name } = item;
  return isBuiltInText(id) && id !== 'ar-tajweed' ? t(`quran.layer.${id}`) : name;
}
