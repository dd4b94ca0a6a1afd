import type { CorpusJson } from '@/recognition/quran/corpus';

type BookWord = { ph: string; text: string };

/** The words of each ayah as the recogniser splits them, with their sounds. */
export type WordBook = {
  /** Null if there is no such ayah. */
  words(surah: number, ayah: number): readonly BookWord[] | null;
  ayahCount(surah: number): number;
};

export function bookOf({ surahs }: Pick<CorpusJson, 'surahs'>): WordBook {
  const known = new Map<string, readonly BookWord[]>();
  const ayahsOf = (surah: number) => {
    const found = surahs[surah - 1];
    return found?.n === surah ? found.ayahs : [];
  };
  return {
    ayahCount: (surah) => ayahsOf(surah).length,
    words: (surah, ayah) => {
      const key = `${surah}:${ayah}`;
      const before = known.get(key);
      if (before) return before;
      const found = ayahsOf(surah)[ayah - 1];
      if (found?.n !== ayah) return null;
      const words = found.w.map(([, ph = '', text = '']) => ({ ph, text }));
      known.set(key, words);
      return words;
    },
  };
}
