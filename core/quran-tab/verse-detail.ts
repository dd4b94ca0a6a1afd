import { quranLayers } from '@/core/content/list';
import { SURAHS } from '@/core/quran/surahs';
import { type QuranCardView, quranCardView } from '@/core/quran/verse-card';
import type { CuratedVerse } from '@/core/quran/verses';
import { surahLine } from '@/core/reader/verse-view';
import type { I18n } from '@/core/text/i18n';

export type VerseDetailView = QuranCardView & {
  surahTitle: string;
  surahInfo: string;
  /** Where the Arabic and the translation come from. */
  sources: [arabic: string, translation: string];
};

/** A card's verse with its surah and sources. Always has the Arabic and the translation, whatever the cards show. */
export function verseDetailView(
  verse: CuratedVerse,
  { quran }: { quran: { collection: string } },
  i18n: I18n,
): VerseDetailView {
  const surah = SURAHS[verse.surah - 1];
  const source = (id: string) => quranLayers().find((layer) => layer.id === id)?.source;
  const { name = '', url = '' } = source('ar') ?? {};
  const whole = { quran: { ...quran, showArabic: true, showTranslation: true } };
  return {
    ...quranCardView(verse, whole, i18n),
    surahTitle: i18n.t('quran.surahTitle', { surah: surah.name }),
    surahInfo: surahLine(surah, i18n),
    sources: [
      i18n.t('quran.sourceArabic', { name, url: url.replace(/^https?:\/\//, '') }),
      i18n.t('quran.sourceTranslation', { name: source('en')?.name ?? '' }),
    ],
  };
}
