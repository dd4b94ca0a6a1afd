import { type CorpusJson, QuranCorpus } from '../quran/corpus';
import { QuranIndex } from '../quran/search';

/** The real corpus, read once for all tests. */
export const corpusJson: CorpusJson = require('../../data/built/packs/models/sorune/2/phonemes.json');
export const corpus = new QuranCorpus(corpusJson);
export const index = new QuranIndex(corpus);

/** The sounds of some ayahs in a row. */
export const recited = (surah: number, first: number, last = first) =>
  Array.from({ length: last - first + 1 }, (_, i) => corpus.ayahPhonemes(surah, first + i)).join('');

/** The sounds of each word of an ayah. */
export const wordsOf = (surah: number, ayah: number) =>
  Array.from({ length: corpus.ayahWordCount(surah, ayah) }, (_, k) =>
    corpus.wordPhonemes(corpus.wordIndex(surah, ayah, k)),
  );
