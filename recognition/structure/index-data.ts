import type { QuranCorpus } from '../quran/corpus';
import type { AyahPlace } from '../quran/places';

/** Which ayahs read alike. Keys are "2:255"; an entry is the other's surah and ayah, then regions of five numbers. */
export type StructuralIndexData = {
  readonly pairs: Readonly<Record<string, readonly (readonly number[])[]>>;
  /** Ayahs that stand word for word elsewhere. */
  readonly ident: readonly string[];
};

/** No ayahs have been compared yet. */
export const EMPTY_INDEX: StructuralIndexData = { pairs: {}, ident: [] };

/** Words from `start` to `end` of an ayah read in the other one as those from `otherStart` to `otherEnd`. */
export type Region = {
  /** 0 may also be taken word by word; 2 only together with its neighbours. */
  readonly kind: number;
  readonly start: number;
  readonly end: number;
  readonly otherStart: number;
  readonly otherEnd: number;
};
export type Lookalike = { readonly ayah: AyahPlace; readonly regions: readonly Region[] };

/** An ayah's words, each in its sounds. */
export const soundsOf = (corpus: QuranCorpus, { surah, ayah }: AyahPlace) => {
  const first = corpus.ayahFirstWord(surah, ayah);
  return Array.from({ length: corpus.ayahWordCount(surah, ayah) }, (_, k) => corpus.wordPhonemes(first + k));
};

export function lookalikes(index: StructuralIndexData, key: string): Lookalike[] {
  return (index.pairs[key] ?? []).map(([surah, ayah, ...numbers]) => ({
    ayah: { surah, ayah },
    regions: Array.from({ length: Math.floor(numbers.length / 5) }, (_, i) => {
      const [kind, start, end, otherStart, otherEnd] = numbers.slice(5 * i, 5 * i + 5);
      return { kind, start, end, otherStart, otherEnd };
    }),
  }));
}
