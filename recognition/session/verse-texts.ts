import type { AyahPlace } from '../quran/places';

export type VerseText = AyahPlace & { readonly text_uthmani: string; readonly surah_name: string };

/** The texts that a caller wants to find in the events. */
export type VerseTexts = {
  getVerse(surah: number, ayah: number): VerseText | undefined;
  getSurah(surah: number): readonly VerseText[];
};

/** Ayahs on each side of a recited one that come along with it. */
export const SURROUNDING_CONTEXT = 2;

export const NO_TEXTS: VerseTexts = { getVerse: () => undefined, getSurah: () => [] };
