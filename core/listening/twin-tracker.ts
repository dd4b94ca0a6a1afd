import type { WordPlace } from '@/recognition/quran/places';
import { fitCost } from './heard-words';
import type { TwinIndex, TwinPair } from './twins';
import type { WordBook } from './word-book';

// Twins are two passages that begin with the same words.

const DEFAULT_TRACKER = {
  /** Heard sounds before any decision. */
  minChars: 8,
  /** Gives up after this many sounds past the shared words. */
  maxChars: 60,
  /** To win, a side must cost at most this share of the other, and be at least this much cheaper. */
  marginRatio: 0.55,
  marginAbs: 3,
  continuationWords: 6,
  homeWords: 40,
  /** How long after a slide places in other surahs are ignored. */
  holdSeconds: 12,
  /** Heard sounds after the shared words before the reciter counts as having stayed. */
  homeMinPast: 14,
  /** How long a decided twin is ignored. */
  cooldownSeconds: 20,
  /** How many words back a twin may begin. */
  lookBack: 8,
  /** How long a new place is ignored, since it is still moving. */
  settleSeconds: 2.5,
};

type Hypothesis = {
  twin: TwinPair;
  /** The sounds to expect: the rest of the shared words, and how the twin goes on. */
  expected: string;
  sharedChars: number;
  continuation: WordPlace;
};

type Watch = {
  from: WordPlace;
  home: string;
  heard: string;
  hypotheses: Hypothesis[];
  /** Twins that are already compared. */
  seen: Set<string>;
};

export type TwinEvent =
  | { type: 'twin-watch'; t: number; at: WordPlace; twins: number }
  | { type: 'twin-home'; t: number; at: WordPlace; costHome: number; costTwin: number }
  | {
      type: 'twin-jump';
      t: number;
      from: WordPlace;
      to: WordPlace;
      costHome: number;
      costTwin: number;
      heard: string;
    };

export const key = ({ surah, ayah, word }: WordPlace) => `${surah}:${ayah}:${word}`;

/** Notices when a reciter slides into another passage that begins with the same words. */
export class TwinTracker {
  private readonly options: typeof DEFAULT_TRACKER;
  private watch: Watch | null = null;
  private at: WordPlace | null = null;
  private jumpedTo: { to: WordPlace; until: number } | null = null;
  private settleUntil = 0;
  private readonly settled = new Map<string, number>();

  constructor(
    private readonly book: WordBook,
    private readonly index: TwinIndex,
    options: Partial<typeof DEFAULT_TRACKER> = {},
  ) {
    this.options = { ...DEFAULT_TRACKER, ...options };
  }

  reset() {
    this.watch = null;
    this.at = null;
    this.jumpedTo = null;
    this.settleUntil = 0;
    this.settled.clear();
  }

  /** Call this when a place was found. */
  settle(t: number) {
    this.watch = null;
    this.settleUntil = t + this.options.settleSeconds;
  }

  /** Whether a place in this surah is plausible: right after a slide only the new surah is. */
  accepts(t: number, surah: number): boolean {
    if (this.jumpedTo && t < this.jumpedTo.until && surah !== this.jumpedTo.to.surah) return false;
    this.jumpedTo = null;
    return true;
  }

  cursor(t: number, place: WordPlace): TwinEvent[] {
    if (!this.accepts(t, place.surah)) return [];
    this.at = place;
    if (this.watch?.from.surah !== place.surah) this.watch = null;
    if (t < this.settleUntil) return [];
    const twins = this.twinsAround(t, place);
    if (twins.length === 0) return [];
    if (this.watch?.from.ayah !== place.ayah) this.watch = null;
    if (!this.watch) {
      const home = this.soundsFrom(place, this.options.homeWords);
      if (!home) return [];
      this.watch = { from: place, home, heard: '', hypotheses: [], seen: new Set() };
    }
    const { from, hypotheses, seen } = this.watch;
    const before = hypotheses.length;
    for (const twin of twins) {
      seen.add(key(twin.home));
      const hypothesis = this.hypothesis(from, twin);
      if (hypothesis) hypotheses.push(hypothesis);
    }
    if (hypotheses.length === 0) this.watch = null;
    return hypotheses.length > before
      ? [{ type: 'twin-watch', t, at: twins[0].home, twins: hypotheses.length }]
      : [];
  }

  /** `text` is only what was heard since the last call. */
  phonemes(t: number, text: string): TwinEvent[] {
    const { watch } = this;
    const { minChars, maxChars, marginRatio, marginAbs, homeMinPast, holdSeconds } = this.options;
    if (!watch || text === '') return [];
    watch.heard += text;
    const { heard, hypotheses } = watch;
    if (heard.length < minChars) return [];

    const past = heard.length - Math.max(...hypotheses.map(({ sharedChars }) => sharedChars));
    const costHome = fitCost(heard, watch.home);
    const costs = hypotheses.map(({ expected }) => fitCost(heard, expected));
    const costTwin = Math.min(...costs);
    const better = (one: number, other: number) => one <= other * marginRatio && other - one >= marginAbs;

    const nearest = hypotheses[costs.indexOf(costTwin)];
    if (heard.length - nearest.sharedChars >= minChars && better(costTwin, costHome)) {
      const to = nearest.continuation;
      this.decide(t, watch);
      this.jumpedTo = { to, until: t + holdSeconds };
      return [{ type: 'twin-jump', t, from: this.at ?? watch.from, to, costHome, costTwin, heard }];
    }
    if (past >= homeMinPast && better(costHome, costTwin)) {
      this.decide(t, watch);
      return [{ type: 'twin-home', t, at: watch.from, costHome, costTwin }];
    }
    if (past >= maxChars) this.decide(t, watch);
    return [];
  }

  private decide(t: number, { hypotheses }: Watch) {
    for (const { twin } of hypotheses) this.settled.set(key(twin.home), t);
    this.watch = null;
  }

  /** Returns the twins whose shared words include this one, the nearest start first. */
  private twinsAround(t: number, { surah, ayah, word }: WordPlace): TwinPair[] {
    const { lookBack, cooldownSeconds } = this.options;
    const twins: TwinPair[] = [];
    for (let start = word; start > word - lookBack && start >= 0; start--) {
      const place = { surah, ayah, word: start };
      const decided = this.settled.get(key(place)) ?? -Infinity;
      if (this.watch?.seen.has(key(place)) || t - decided < cooldownSeconds) continue;
      twins.push(...this.index.at(place).filter(({ n }) => start + n - 1 >= word));
    }
    return twins;
  }

  private hypothesis(from: WordPlace, twin: TwinPair): Hypothesis | null {
    const { home, other, n } = twin;
    const start = from.surah === home.surah && from.ayah === home.ayah ? from : home;
    const words = this.book.words(start.surah, start.ayah) ?? [];
    const shared = sounds(words.slice(start.word, home.word + n));
    const continuation = this.advance(other, n);
    const next = continuation && this.soundsFrom(continuation, this.options.continuationWords);
    if (!shared || !next) return null;
    return { twin, expected: shared + next, sharedChars: shared.length, continuation };
  }

  /** Returns the sounds of `count` words, going on into the next ayahs of the surah. */
  private soundsFrom({ surah, ayah, word }: WordPlace, count: number): string {
    const found = [...(this.book.words(surah, ayah)?.slice(word) ?? [])];
    for (let next = ayah + 1; found.length < count; next++) {
      const words = this.book.words(surah, next);
      if (!words) break;
      found.push(...words);
    }
    return sounds(found.slice(0, count));
  }

  private advance({ surah, ayah, word }: WordPlace, by: number): WordPlace | null {
    let left = word + by;
    for (let at = ayah; ; at++) {
      const words = this.book.words(surah, at);
      if (!words) return null;
      if (left < words.length) return { surah, ayah: at, word: left };
      left -= words.length;
    }
  }
}

const sounds = (words: readonly { ph: string }[]) => words.map(({ ph }) => ph).join('');
