import type { Tracker } from '../following/tracker';
import { alignGlobal } from '../quran/align';
import type { CostTable } from '../quran/costs';

/** The heard characters that belong to a word: from `from` up to, not including, `to`. */
export type WordSpan = {
  readonly from: number;
  readonly to: number;
  /** How often the reciter had gone back before. */
  readonly run: number;
};

/** Heard characters in a row during which the reciter neither went back nor leapt far ahead. */
type Segment = {
  readonly heardFrom: number;
  readonly heardTo: number;
  readonly contextFrom: number;
  readonly refFrom: number;
  readonly refTo: number;
  readonly run: number;
};

const LONGEST = 300;
const LEAST_CONTEXT = 6;
/** A longer leap begins a new segment. To align it with the last one would take longer than the recitation. */
const FAR = 300;

/** Finds the heard stretch of each word. What lies behind the reciter is aligned only once. */
export class WordSpans {
  private revision = -1;
  /** The spans of all segments that can't change any more, by the surah's own words. */
  private closed: WordSpan[] = [];
  private last: Segment | null = null;
  private open: { segment: Segment; spans: Map<number, WordSpan> } | null = null;
  private lowest = Infinity;
  private highest = -1;

  constructor(
    private readonly tracker: Tracker,
    private readonly table: CostTable,
  ) {}

  /** Aligns what was heard since the last call. `endOf` may move the end of the last segment's text further on. */
  update(endOf: (cell: number) => number = (cell) => cell) {
    const { trail, revision } = this.tracker;
    if (revision !== this.revision) this.forget();
    let segment = this.next(this.last);
    while (segment && segment.heardTo < trail.length) {
      for (const [word, span] of this.align(segment)) {
        this.closed[word] = span;
        this.lowest = Math.min(this.lowest, word);
        this.highest = Math.max(this.highest, word);
      }
      this.last = segment;
      segment = this.next(segment);
    }
    if (!segment) return;
    segment = { ...segment, refTo: Math.max(segment.refTo, endOf(segment.refTo)) };
    const known = this.open?.segment;
    if (known?.heardTo !== segment.heardTo || known.refTo !== segment.refTo || known.run !== segment.run)
      this.open = { segment, spans: this.align(segment) };
  }

  of(word: number): WordSpan | undefined {
    return this.open?.spans.get(word) ?? this.closed[word];
  }

  /** The first and the last word that was heard at all. If there is none, the first is greater than the last. */
  get range(): [first: number, last: number] {
    const words = [...(this.open?.spans.keys() ?? [])];
    return [Math.min(this.lowest, ...words), Math.max(this.highest, ...words)];
  }

  /** How often the reciter has gone back. */
  get run() {
    return this.open?.segment.run ?? 0;
  }

  private forget() {
    this.revision = this.tracker.revision;
    this.closed = [];
    this.last = null;
    this.open = null;
    this.lowest = Infinity;
    this.highest = -1;
  }

  private next(previous: Segment | null): Segment | null {
    const { trail, wordStarts } = this.tracker;
    const heardFrom = previous?.heardTo ?? 0;
    if (heardFrom >= trail.length) return null;
    const longest = Math.min(trail.length, heardFrom + LONGEST);
    let heardTo = heardFrom + 1;
    const step = (at: number) => trail[at] - trail[at - 1];
    while (heardTo < longest && step(heardTo) >= 0 && step(heardTo) <= FAR) heardTo++;
    const refFrom = wordStarts[this.tracker.wordOfCell(trail[heardFrom])];
    // A word that is cut by the segment's start is aligned whole.
    const context = Math.max(LEAST_CONTEXT, trail[heardFrom] - refFrom);
    const wentBack = previous && step(heardFrom) < 0;
    return {
      heardFrom,
      heardTo,
      contextFrom: Math.max(previous?.heardFrom ?? 0, heardFrom - context),
      refFrom,
      refTo: trail[heardTo - 1],
      run: (previous?.run ?? 0) + (wentBack ? 1 : 0),
    };
  }

  private align({ contextFrom, heardTo, refFrom, refTo, run }: Segment): Map<number, WordSpan> {
    const { heard, ref, localWordOfPos } = this.tracker;
    const ids = Uint8Array.from({ length: heardTo - contextFrom }, (_, i) =>
      this.table.id(heard[contextFrom + i].ch),
    );
    const spans = new Map<number, WordSpan>();
    alignGlobal(ids, ref, refFrom, refTo, this.table).forEach((place, i) => {
      if (place < 0) return;
      const word = localWordOfPos[place];
      const at = contextFrom + i;
      spans.set(word, { from: spans.get(word)?.from ?? at, to: at + 1, run });
    });
    return spans;
  }
}
