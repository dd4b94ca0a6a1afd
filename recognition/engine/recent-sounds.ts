import { BUFFER_CAP, type Config } from '../config';
import type { AyahPlace } from '../quran/places';
import {
  endsWithPreamble,
  LONGEST_PREAMBLE,
  preambleLength,
  preamblePending,
  stripPreambles,
} from '../quran/preambles';
import type { QuranIndex, SearchHit } from '../quran/search';
import type { HeardChar } from '../sound/decoder';
import type { ExpectedWindow } from './events';

/** From where to follow: a word, and the heard characters that belong to it and what comes after. */
export type Start = { readonly word: number; readonly from: number };

/** Keeps the last heard characters and searches the Quran for them. */
export class RecentSounds {
  /** Characters ever heard; only the last ones are kept. */
  total = 0;
  private chars: HeardChar[] = [];

  constructor(
    private readonly index: QuranIndex,
    private readonly cfg: Config,
  ) {}

  get length() {
    return this.chars.length;
  }

  add(chars: readonly HeardChar[]) {
    this.total += chars.length;
    this.chars = [...this.chars, ...chars].slice(-BUFFER_CAP);
  }

  clear() {
    this.total = 0;
    this.chars = [];
  }

  from(at: number) {
    return this.chars.slice(at);
  }

  last(count: number) {
    return this.text(Math.max(0, this.length - count));
  }

  /** Searches the Quran for the last characters. `start`: the heard character at which the match begins. */
  search(count: number, hint: AyahPlace | null, k?: number) {
    const { hits, decisive } = this.index.search(this.last(count), hint, k);
    const hit: SearchHit | undefined = hits[0];
    return { hit, decisive, start: Math.max(0, this.length - count) + (hit?.queryStart ?? 0) };
  }

  get endWithPreamble() {
    return endsWithPreamble(this.last(LONGEST_PREAMBLE), this.index.table);
  }

  /** How much was said before an expected passage. */
  preambleLength({ surah, ayah }: ExpectedWindow) {
    return preambleLength(this.text(), surah === 1 && ayah === 1, this.index.table);
  }

  /** Where an expected passage may begin, or null while too little of it was heard. */
  startOf(window: ExpectedWindow): Start | null {
    const from = this.preambleLength(window);
    const rest = this.text(from);
    if (rest.length < this.cfg.searchMinChars) return null;
    const { corpus, table } = this.index;
    const start = corpus.wordStart[window.firstWord];
    const expected = corpus.text.slice(start, start + 2 * rest.length);
    return preamblePending(rest, expected, table) ? null : { word: window.firstWord, from };
  }

  /** Moves a start inside an ayah back to the ayah's first word, so that all of it is judged. */
  wholeAyah({ surah, ayah, wordIndex }: SearchHit, start: number): Start {
    const { corpus, table } = this.index;
    const word = corpus.ayahFirstWord(surah, ayah);
    const gap = corpus.wordStart[wordIndex] - corpus.wordStart[word];
    const back = Math.ceil(gap * this.cfg.backfillRatio);
    const from = Math.max(stripPreambles(this.text(0, start), table).offset, start - back);
    return back > 0 && from < start ? { word, from } : { word: wordIndex, from: start };
  }

  private text(from = 0, to = this.length) {
    return this.chars
      .slice(from, to)
      .map(({ ch }) => ch)
      .join('');
  }
}
