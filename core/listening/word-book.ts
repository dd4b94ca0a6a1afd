import { type CorpusJson, QuranCorpus } from '@/recognition/quran/corpus';

type BookWord = { ph: string; text: string };

/** The words of each ayah as the recogniser splits them, with their sounds. */
export type WordBook = {
  /** Null if there is no such ayah. */
  words(surah: number, ayah: number): readonly BookWord[] | null;
  ayahCount(surah: number): number;
};

/** Reads the words from the recogniser's tables if they are given: they take less memory than the file does. */
export function bookOf(corpus: CorpusJson | QuranCorpus): WordBook {
  const tables = corpus instanceof QuranCorpus ? corpus : new QuranCorpus(corpus);
  const known = new Map<string, readonly BookWord[]>();
  return {
    ayahCount: (surah) => tables.surahs[surah - 1]?.ayahCount ?? 0,
    words: (surah, ayah) => {
      const key = `${surah}:${ayah}`;
      const before = known.get(key);
      if (before) return before;
      if (!tables.hasAyah(surah, ayah)) return null;
      const first = tables.ayahFirstWord(surah, ayah);
      const words = Array.from({ length: tables.ayahWordCount(surah, ayah) }, (_, k) => ({
        ph: tables.wordPhonemes(first + k),
        text: tables.plain[first + k],
      }));
      known.set(key, words);
      return words;
    },
  };
}
