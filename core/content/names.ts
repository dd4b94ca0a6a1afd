import { isOwnText } from '@/core/content/layers';
import type { QuranLayer, QuranPack } from '@/core/content/terms';
import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';

/** What a text or a voice of the Quran is called. One that the catalog names has only the name it came with. */
export function contentName(item: QuranLayer | QuranPack, { t }: I18n): string {
  if ('voice' in item) return item.voice;
  return isOwnText(item.id) ? t(`quran.layer.${item.id}` as TextKey) : item.name;
}
