/** A word: as the mushaf prints it, its sounds, and plainly spelled with its vowels. */
type CorpusWord = readonly [mushaf: string, sounds: string, plain: string];

/** What a correct recitation of the whole Quran sounds like, word by word. */
export type CorpusJson = {
  readonly v: number;
  readonly surahs: readonly {
    readonly n: number;
    readonly name: string;
    readonly nameEn: string;
    readonly ayahs: readonly { readonly n: number; readonly m: string; readonly w: readonly CorpusWord[] }[];
  }[];
};

export type CorpusSurah = {
  readonly n: number;
  readonly name: string;
  readonly nameEn: string;
  readonly ayahCount: number;
  readonly firstWord: number;
  /** One past the last word. */
  readonly endWord: number;
};

const SURAHS = 114;

/** The corpus in flat tables. Words count from 0 through the whole Quran, places in `text` by characters. */
export class QuranCorpus {
  /** The sounds of all words, joined. */
  readonly text: string;
  /** Where each word starts in `text`; one more than there are words. */
  readonly wordStart: Int32Array;
  readonly wordSurah: Int32Array;
  readonly wordAyah: Int32Array;
  readonly wordInAyah: Int32Array;
  readonly mushaf: string[] = [];
  readonly plain: string[] = [];
  readonly ayahFirst: Int32Array[] = [];
  readonly ayahWords: Int32Array[] = [];
  readonly markers: string[][] = [];
  readonly surahs: CorpusSurah[] = [];
  readonly wordCount: number;

  constructor(json: CorpusJson) {
    check(json);
    const sounds: string[] = [];
    this.wordCount = json.surahs.flatMap(({ ayahs }) => ayahs).reduce((sum, { w }) => sum + w.length, 0);
    this.wordStart = new Int32Array(this.wordCount + 1);
    this.wordSurah = new Int32Array(this.wordCount);
    this.wordAyah = new Int32Array(this.wordCount);
    this.wordInAyah = new Int32Array(this.wordCount);
    const { mushaf, plain, wordStart, wordSurah, wordAyah, wordInAyah } = this;
    for (const { n, name, nameEn, ayahs } of json.surahs) {
      const firstWord = sounds.length;
      const firsts: number[] = [];
      for (const ayah of ayahs) {
        firsts.push(sounds.length);
        const words = ayah.w;
        // Indexes, since a phone's script engine takes four times as long to destructure each word.
        for (let k = 0; k < words.length; k++) {
          const word = words[k];
          const at = sounds.length;
          wordStart[at + 1] = wordStart[at] + word[1].length;
          wordSurah[at] = n;
          wordAyah[at] = ayah.n;
          wordInAyah[at] = k;
          mushaf.push(word[0]);
          sounds.push(word[1]);
          plain.push(word[2]);
        }
      }
      this.ayahFirst.push(Int32Array.from(firsts));
      this.ayahWords.push(Int32Array.from(ayahs, ({ w }) => w.length));
      this.markers.push(ayahs.map(({ m }) => m));
      this.surahs.push({ n, name, nameEn, ayahCount: ayahs.length, firstWord, endWord: sounds.length });
    }
    this.text = sounds.join('');
  }

  hasAyah(surah: number, ayah: number) {
    return ayah >= 1 && ayah <= (this.surahs[surah - 1]?.ayahCount ?? 0);
  }

  ayahFirstWord(surah: number, ayah: number) {
    return this.ayahFirst[surah - 1][ayah - 1];
  }

  ayahWordCount(surah: number, ayah: number) {
    return this.ayahWords[surah - 1][ayah - 1];
  }

  /** The number of a word of an ayah, which must be there. */
  wordIndex(surah: number, ayah: number, k: number) {
    if (!this.hasAyah(surah, ayah)) throw new RangeError(`no ayah ${surah}:${ayah}`);
    if (k < 0 || k >= this.ayahWordCount(surah, ayah))
      throw new RangeError(`word ${k} out of range for ${surah}:${ayah}`);
    return this.ayahFirstWord(surah, ayah) + k;
  }

  ayahPhonemes(surah: number, ayah: number) {
    const first = this.ayahFirstWord(surah, ayah);
    return this.text.slice(this.wordStart[first], this.wordStart[first + this.ayahWordCount(surah, ayah)]);
  }

  wordPhonemes(word: number) {
    return this.text.slice(this.wordStart[word], this.wordStart[word + 1]);
  }

  /** The word that holds a place of `text`. */
  wordAt(offset: number) {
    let [low, high] = [0, this.wordCount - 1];
    while (low < high) {
      const middle = (low + high + 1) >> 1;
      if (this.wordStart[middle] <= offset) low = middle;
      else high = middle - 1;
    }
    return low;
  }
}

function check(json: CorpusJson) {
  if (json?.v !== 2) throw new Error('quran.json must be v2');
  if (!Array.isArray(json.surahs) || json.surahs.length !== SURAHS)
    throw new Error('quran.json must contain 114 surahs');
  for (const { n, ayahs } of json.surahs)
    for (const [i, ayah] of ayahs.entries())
      if (ayah.n !== i + 1) throw new Error(`surah ${n} ayah index ${i} has n=${ayah.n}`);
}
