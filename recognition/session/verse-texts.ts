import type { AyahPlace } from '../quran/places';
import { twoDecimals, type VerseMatch } from './events';

export type VerseText = AyahPlace & { readonly text_uthmani: string; readonly surah_name: string };

/** The verse texts that the events carry. */
export type VerseTexts = {
  getVerse(surah: number, ayah: number): VerseText | undefined;
  getSurah(surah: number): readonly VerseText[];
};

/** Ayahs on each side of a recited one that come along with it. */
export const SURROUNDING_CONTEXT = 2;

export const NO_TEXTS: VerseTexts = { getVerse: () => undefined, getSurah: () => [] };

/** Texts out of a plain list of verses. */
export function displayQuranFromRaw(verses: readonly VerseText[]): VerseTexts {
  if (!Array.isArray(verses)) throw new Error('quran.json must be an array');
  const byPlace = new Map(verses.map((verse) => [`${verse.surah}:${verse.ayah}`, verse]));
  return {
    getVerse: (surah, ayah) => byPlace.get(`${surah}:${ayah}`),
    getSurah: (surah) => verses.filter((verse) => verse.surah === surah),
  };
}

/** Makes the event for a recited ayah, with its text and those around it. */
export function toVerseMatch(texts: VerseTexts, { surah, ayah }: AyahPlace, confidence: number): VerseMatch {
  const { text_uthmani = '', surah_name = '' } = texts.getVerse(surah, ayah) ?? {};
  const near = texts.getSurah(surah).filter((verse) => Math.abs(verse.ayah - ayah) <= SURROUNDING_CONTEXT);
  return {
    type: 'verse_match',
    surah,
    ayah,
    verse_text: text_uthmani,
    surah_name,
    confidence: twoDecimals(confidence),
    surrounding_verses: near.map((verse) => ({
      surah,
      ayah: verse.ayah,
      text: verse.text_uthmani,
      is_current: verse.ayah === ayah,
    })),
  };
}
