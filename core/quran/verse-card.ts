import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import { verseReference } from './reference';
import type { CuratedVerse } from './verses';
import { ayahMark } from './words';

export type QuranCardView = {
  label: string;
  /** "" if the Arabic or the translation isn't shown; never both. */
  arabic: string;
  translation: string;
  reference: string;
  /** By the length of the Arabic. */
  size: 'large' | 'medium' | 'small';
};

/** The part of the settings that verse cards depend on. */
type CardChoice = {
  readonly quran: {
    readonly showArabic: boolean;
    readonly showTranslation: boolean;
    readonly collection: string;
  };
};

/** A verse on a card, such as the ayah of the day. */
export function quranCardView(
  verse: CuratedVerse,
  { quran }: CardChoice,
  i18n: I18n,
  labelKey: TextKey = 'quran.ayahOfTheDay',
): QuranCardView {
  const arabic = verse.arabic.map((text, at) => `${text} ${ayahMark(verse.from + at)}`).join(' ');
  const chosen = labelKey === 'quran.ayahOfTheDay' && quran.collection === verse.theme;
  const collection = chosen && i18n.t(`quran.collection.${quran.collection}` as TextKey);
  return {
    label: collection ? i18n.t('quran.ayahOfTheDay.in', { collection }) : i18n.t(labelKey),
    arabic: quran.showArabic || !quran.showTranslation ? arabic : '',
    translation: quran.showTranslation ? verse.translation.join(' ') : '',
    reference: verseReference(verse, i18n),
    size: quranTextSize(arabic),
  };
}

export const quranTextSize = (arabic: string): QuranCardView['size'] =>
  arabic.length <= 90 ? 'large' : arabic.length <= 190 ? 'medium' : 'small';
