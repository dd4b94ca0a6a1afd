import { type Config, DEFAULT_CONFIG } from '../config';
import { alignSemiGlobal } from './align';
import type { QuranCorpus } from './corpus';
import { type CostTable, costTable, UNKNOWN_ID } from './costs';
import type { AyahPlace, WordPlace } from './places';
import { growingIstiadha, stripPreambles } from './preambles';

/** A stretch of the Quran that a heard text fits. Places are those of the corpus's `text`. */
export type SearchHit = WordPlace & {
  readonly wordIndex: number;
  readonly refOffset: number;
  readonly refEnd: number;
  /** Heard characters before the match. */
  readonly queryStart: number;
  readonly distance: number;
};

/** The best hits first. `decisive`: the first is clear enough to move the reciter there. */
export type SearchResult = { readonly hits: readonly SearchHit[]; readonly decisive: boolean };

const NOTHING: SearchResult = { hits: [], decisive: false };

const GRAM_LENGTH = 5;
/** Sounds of the Quran that are read into the index in one go, or a surah more. */
const READ_AT_ONCE = 60_000;
const BUCKET_COUNT = 2 ** 18;
const BUCKET_MASK = BUCKET_COUNT - 1;
const SEPARATOR_LENGTH = 8;
/** Votes are counted in blocks of 32 characters. */
const DIAGONAL_SHIFT = 5;
/** Sounds with more places than this are ignored: they are everywhere. */
const MAX_PLACES = 400;
const MAX_CANDIDATES = 24;
const WINDOW_BEFORE = 16;
const WINDOW_AFTER = 32;
/** More than callers ask for, so that a hint can pick a lower one. */
const KEPT_HITS = 8;
const MIN_COVERED_CHARS = 20;
const TAIL_QUERY_CHARS = 100;
/** The words of 1:2 that a basmala's end may be taken for. */
const OPENING_WORDS = 4;

const HASH_START = 0x811c9dc5 & BUCKET_MASK;
const HASH_PRIME = 0x01000193 & BUCKET_MASK;

/**
 * The bucket of five sounds in a row: the low 18 bits of their 32-bit FNV-1a hash. These depend on no higher ones, so
 * the numbers stay small, and need no `Math.imul`, which is slow on a phone.
 */
export function fnv1aBucket(ids: Uint8Array, position: number) {
  let hash = HASH_START;
  for (let i = position; i < position + GRAM_LENGTH; i++) hash = ((hash ^ ids[i]) * HASH_PRIME) & BUCKET_MASK;
  return hash;
}

/** Finds where in the Quran a few seconds of recitation belong. */
export class QuranIndex {
  /** The ids of all surahs, with a gap between them that nothing matches. */
  private readonly sep: Uint8Array;
  private readonly surahSepStart: Int32Array;
  /** The last place of each bucket, and for each place the one before it in the same bucket; -1 is none. */
  private readonly lastPlace = new Int32Array(BUCKET_COUNT).fill(-1);
  private readonly placeBefore: Int32Array;
  private surahsRead = 0;

  constructor(
    readonly corpus: QuranCorpus,
    readonly cfg: Config = DEFAULT_CONFIG,
    readonly table: CostTable = costTable(),
  ) {
    const { surahs, text } = corpus;
    this.sep = new Uint8Array(text.length + SEPARATOR_LENGTH * (surahs.length - 1)).fill(UNKNOWN_ID);
    this.surahSepStart = Int32Array.from(
      surahs,
      (_, surah) => this.surahText(surah).start + surah * SEPARATOR_LENGTH,
    );
    this.placeBefore = new Int32Array(this.sep.length);
  }

  /** Reads the next surahs into the index, a short piece of work. Returns false once it has all of them. */
  readOn(): boolean {
    const { corpus, sep, surahSepStart } = this;
    const first = this.surahsRead;
    if (first === corpus.surahs.length) return false;
    let read = 0;
    while (this.surahsRead < corpus.surahs.length && read < READ_AT_ONCE) {
      const { start, end } = this.surahText(this.surahsRead);
      sep.set(this.table.encode(corpus.text.slice(start, end)), surahSepStart[this.surahsRead++]);
      read += end - start;
    }
    this.addPlaces(surahSepStart[first], surahSepStart[this.surahsRead] ?? sep.length);
    return this.surahsRead < corpus.surahs.length;
  }

  /** Finds a heard text, with or without a preamble. */
  search(query: string, hint: AyahPlace | null = null, k = 3): SearchResult {
    const { searchMinChars } = this.cfg;
    if (query.length < searchMinChars || growingIstiadha(query, this.table)) return NOTHING;
    const { offset, basmala, basmalaOffset } = stripPreambles(query, this.table);
    const rest = query.slice(offset);
    if (rest.length < searchMinChars) return NOTHING;

    if (basmala) {
      const whole = this.searchSlice(query.slice(basmalaOffset), hint, k);
      if (whole.decisive && whole.hits[0].queryStart <= 2) return shifted(whole, basmalaOffset);
    }
    const { hits } = this.searchSlice(rest, hint, k);
    // After a basmala the Quran's second ayah means its first: that one is the basmala.
    const opens = ({ surah, ayah, word }: SearchHit) =>
      basmala && surah === 1 && ayah === 2 && word < OPENING_WORDS;
    const found = hits.map((hit) => (opens(hit) ? atOpening(hit) : hit));
    const extraCovered = hits.length && opens(hits[0]) ? offset - basmalaOffset : 0;
    const decisive = this.isDecisive(found, rest.length, extraCovered, hint);
    const result = {
      decisive,
      hits: found.map((hit, i) => ({
        ...hit,
        queryStart: opens(hits[i]) ? basmalaOffset : hit.queryStart + offset,
      })),
    };
    if (decisive || query.length <= TAIL_QUERY_CHARS) return result;
    const tail = this.search(query.slice(-TAIL_QUERY_CHARS), hint, k);
    return tail.decisive ? shifted(tail, query.length - TAIL_QUERY_CHARS) : result;
  }

  /** Finds a text without preambles. `extraCovered`: how many characters of a preamble belong to the first hit. */
  searchSlice(query: string, hint: AyahPlace | null = null, k = 3, extraCovered = 0): SearchResult {
    if (query.length < this.cfg.searchMinChars) return NOTHING;
    const ids = this.table.encode(query);
    const found = this.candidates(ids)
      .flatMap((diagonal) => this.verify(ids, diagonal << DIAGONAL_SHIFT) ?? [])
      .sort((one, other) => one.distance - other.distance || one.wordIndex - other.wordIndex);
    const apart: SearchHit[] = [];
    for (const hit of found) {
      if (apart.length >= Math.max(k, KEPT_HITS)) break;
      if (apart.every((kept) => hit.refEnd <= kept.refOffset || kept.refEnd <= hit.refOffset))
        apart.push(hit);
    }
    const hits = this.applyHint(apart, hint).slice(0, k);
    return { hits, decisive: this.isDecisive(hits, query.length, extraCovered, hint) };
  }

  /** Brings the hit that is nearest to the hint to the front, among those about as good as the first. */
  applyHint(hits: readonly SearchHit[], hint: AyahPlace | null): readonly SearchHit[] {
    const hinted = this.hinted(hits, hint);
    if (!hint || !hinted.length) return hits;
    const { corpus } = this;
    const anchor = corpus.hasAyah(hint.surah, hint.ayah) ? corpus.ayahFirstWord(hint.surah, hint.ayah) : 0;
    const away = ({ wordIndex }: SearchHit) => Math.abs(wordIndex - anchor);
    const [nearest] = [...hinted].sort(
      (one, other) => away(one) - away(other) || one.wordIndex - other.wordIndex,
    );
    return [nearest, ...hits.filter((hit) => hit !== nearest)];
  }

  /** Whether the first hit is good, long and clear enough. */
  isDecisive(
    hits: readonly SearchHit[],
    queryLength: number,
    extraCovered = 0,
    hint: AyahPlace | null = null,
  ) {
    const [best] = hits;
    if (!best || best.distance > this.cfg.searchDecisiveDistance) return false;
    if (queryLength - best.queryStart + extraCovered < MIN_COVERED_CHARS) return false;
    const rival = this.rival(hits, hint);
    return !rival || rival.distance - best.distance >= this.cfg.searchDecisiveMargin;
  }

  /** The hit that the first must beat. A hinted surah among the best needs not beat its equals elsewhere. */
  rival(hits: readonly SearchHit[], hint: AyahPlace | null): SearchHit | undefined {
    if (!this.hinted(hits, hint).length) return hits[1];
    return hits.slice(1).find(({ distance }) => distance > hits[0].distance + this.cfg.searchDecisiveMargin);
  }

  private hinted(hits: readonly SearchHit[], hint: AyahPlace | null) {
    const bound = (hits[0]?.distance ?? 0) + this.cfg.searchDecisiveMargin;
    return hits.filter(({ surah, distance }) => surah === hint?.surah && distance <= bound);
  }

  /** Adds the places of all five sounds in a row that end in this stretch of `sep`. */
  private addPlaces(from: number, to: number) {
    // Local variables are faster on a phone's script engine, and so is reading each sound only once.
    const { sep, lastPlace, placeBefore } = this;
    const [start, prime, mask] = [HASH_START, HASH_PRIME, BUCKET_MASK];
    const first = Math.max(0, from - GRAM_LENGTH + 1);
    let [one, two, three, four] = sep.subarray(first);
    for (let place = first; place + GRAM_LENGTH <= to; place++) {
      const five = sep[place + GRAM_LENGTH - 1];
      let bucket = ((start ^ one) * prime) & mask;
      bucket = ((bucket ^ two) * prime) & mask;
      bucket = ((bucket ^ three) * prime) & mask;
      bucket = ((bucket ^ four) * prime) & mask;
      bucket = ((bucket ^ five) * prime) & mask;
      placeBefore[place] = lastPlace[bucket];
      lastPlace[bucket] = place;
      one = two;
      two = three;
      three = four;
      four = five;
    }
  }

  /** Returns no places at all if there are too many. */
  private placesIn(bucket: number): number[] {
    const places: number[] = [];
    for (let at = this.lastPlace[bucket]; at >= 0; at = this.placeBefore[at]) {
      if (places.length === MAX_PLACES) return [];
      places.push(at);
    }
    return places;
  }

  /** Returns the blocks of text that most of the query's sounds point to. */
  private candidates(ids: Uint8Array): number[] {
    while (this.readOn());
    const votes = new Map<number, number>();
    for (let i = 0; i + GRAM_LENGTH <= ids.length; i++)
      for (const place of this.placesIn(fnv1aBucket(ids, i))) {
        const diagonal = (place - i) >> DIAGONAL_SHIFT;
        votes.set(diagonal, (votes.get(diagonal) ?? 0) + 1);
      }
    return [...votes]
      .sort(([one, its], [other, others]) => others - its || one - other)
      .slice(0, MAX_CANDIDATES)
      .map(([diagonal]) => diagonal);
  }

  private verify(ids: Uint8Array, start: number): SearchHit | null {
    const from = Math.max(0, start - WINDOW_BEFORE);
    const to = Math.min(this.sep.length, start + ids.length + WINDOW_AFTER);
    const match = alignSemiGlobal(ids, this.sep, from, to, this.table);
    const { queryStart, distance } = match;
    if (ids.length - queryStart < this.cfg.searchMinChars) return null;
    const [refOffset, refEnd] = [this.mapSep(match.refStart), this.mapSep(match.refEnd)];
    if (refEnd <= refOffset) return null;
    const { corpus } = this;
    const wordIndex = corpus.wordAt(refOffset);
    return {
      surah: corpus.wordSurah[wordIndex],
      ayah: corpus.wordAyah[wordIndex],
      word: corpus.wordInAyah[wordIndex],
      wordIndex,
      refOffset,
      refEnd,
      queryStart,
      distance,
    };
  }

  /** Converts a place of `sep` into one of the corpus's text. In a gap: the end of the surah before it. */
  private mapSep(position: number) {
    const after = this.surahSepStart.findIndex((start) => start > position);
    const surah = after < 0 ? this.surahSepStart.length - 1 : Math.max(0, after - 1);
    const { start, end } = this.surahText(surah);
    return Math.min(end, start + position - this.surahSepStart[surah]);
  }

  private surahText(surah: number) {
    const { firstWord, endWord } = this.corpus.surahs[surah];
    return { start: this.corpus.wordStart[firstWord], end: this.corpus.wordStart[endWord] };
  }
}

const shifted = ({ hits, decisive }: SearchResult, by: number): SearchResult => ({
  decisive,
  hits: hits.map((hit) => ({ ...hit, queryStart: hit.queryStart + by })),
});

const atOpening = (hit: SearchHit): SearchHit => ({
  ...hit,
  ayah: 1,
  word: 0,
  wordIndex: 0,
  refOffset: 0,
  refEnd: 0,
  queryStart: 0,
});
