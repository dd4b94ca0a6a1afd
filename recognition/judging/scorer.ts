import type { Tracker } from '../following/tracker';
import type { FramePosteriors } from '../sound/posteriors';
import { encodePhonemeSpan, encodePhonemes } from '../sound/spelling';
import { BLANK_ID } from '../sound/tokens';
import { pausalPhonemes } from './pausal';
import { type PairTokens, pairScores, wordGop } from './pronunciation';
import type { WordSpans } from './spans';
import type { Scores, WordVerdict } from './verdict';

/** The frames of a word between its neighbours; `pairEnd` is where the word after it ends. */
type Frames = { readonly from: number; readonly to: number; readonly pairEnd: number };

/** Scores how a word was pronounced, from the model's frames between its neighbours. */
export class WordScorer {
  /** Each word as it was last scored, and the frames that its scores were taken from. */
  private readonly known = new Map<number, { frames: Frames; verdict: WordVerdict; scored: WordVerdict }>();
  private readonly spellings = new Map<number, readonly number[][]>();
  private readonly pairs = new Map<number, PairTokens | null>();

  constructor(
    private readonly tracker: Tracker,
    private readonly spans: WordSpans,
  ) {}

  forget() {
    this.known.clear();
  }

  /** The verdict with its scores, where the frames for them are at hand. */
  scored(verdict: WordVerdict, posteriors: FramePosteriors): WordVerdict {
    const { wordIndex, state } = verdict;
    const frames = state === 'pending' ? null : this.frames(wordIndex - this.tracker.firstWord, posteriors);
    if (!frames) return verdict;
    const known = this.known.get(wordIndex);
    const standing = known && same(known.frames, frames);
    if (standing && known.verdict === verdict) return known.scored;
    const scores = standing ? scoresOf(known.scored) : this.score(wordIndex, frames, posteriors);
    const scored = { ...verdict, ...scores };
    this.known.set(wordIndex, { frames, verdict, scored });
    return scored;
  }

  private score(wordIndex: number, { from, to, pairEnd }: Frames, posteriors: FramePosteriors): Scores {
    const [first, ...others] = this.spellingsOf(wordIndex).flatMap(
      (ids) => wordGop(posteriors, ids, from, to) ?? [],
    );
    if (!first) return {};
    const best = others.reduce((one, other) => (other.gop > one.gop ? other : one), first);
    const pair = this.pairOf(wordIndex);
    return { ...best, ...(pair && pairScores(posteriors, pair, from, pairEnd)) };
  }

  private frames(word: number, posteriors: FramePosteriors): Frames | null {
    const [before, own, after, second] = [word - 1, word, word + 1, word + 2].map((one) => this.heardAt(one));
    if (!before || !after) return null;
    let from = before.last + 1;
    // The last sound of the word before may go on.
    const tail = posteriors.has(before.last, from) ? posteriors.argmax(before.last) : BLANK_ID;
    if (tail !== BLANK_ID)
      while (from < after.first && posteriors.has(from, from + 1) && posteriors.argmax(from) === tail) from++;
    if (own) from = Math.min(from, own.first);
    const to = own ? Math.max(after.first, own.last + 1) : after.first;
    if (to < from) return null;
    return { from, to, pairEnd: Math.max(to, second ? second.first : after.last + 1) };
  }

  private heardAt(word: number) {
    const span = this.spans.of(word);
    if (!span) return null;
    const { heard } = this.tracker;
    return { first: heard[span.from].frame, last: heard[span.to - 1].frame };
  }

  /** The ways a word may be said: within its neighbours, alone, and stopped at. */
  private spellingsOf(wordIndex: number): readonly number[][] {
    const known = this.spellings.get(wordIndex);
    if (known) return known;
    const { corpus } = this.tracker;
    const [before, word, after] = this.sounds(wordIndex - 1, 3);
    const inAyah = corpus.ayahWordCount(corpus.wordSurah[wordIndex], corpus.wordAyah[wordIndex]);
    const ayahFinal = corpus.wordInAyah[wordIndex] === inAyah - 1;
    const stopped = pausalPhonemes(word, corpus.plain[wordIndex], ayahFinal);
    const ways = [
      encodePhonemeSpan(before + word + after, before.length, before.length + word.length),
      encodePhonemes(word),
      stopped && encodePhonemes(stopped),
    ].filter((ids): ids is number[] => !!ids && ids.length > 0);
    this.spellings.set(wordIndex, ways);
    return ways;
  }

  private pairOf(wordIndex: number): PairTokens | null {
    const known = this.pairs.get(wordIndex);
    if (known !== undefined) return known;
    const [before, word, next, after] = this.sounds(wordIndex - 1, 4);
    const span = (text: string, length: number) =>
      encodePhonemeSpan(text, before.length, before.length + length);
    const own = span(before + word + next, word.length);
    const once = span(before + word + next + after, word.length + next.length);
    const twice = span(before + word + word + next + after, 2 * word.length + next.length);
    const pair = own && once && twice && next ? { wordTokens: own.length, once, twice } : null;
    this.pairs.set(wordIndex, pair);
    return pair;
  }

  private sounds(from: number, count: number) {
    const { corpus } = this.tracker;
    return Array.from({ length: count }, (_, i) =>
      from + i >= 0 && from + i < corpus.wordCount ? corpus.wordPhonemes(from + i) : '',
    );
  }
}

const same = (one: Frames, other: Frames) =>
  one.from === other.from && one.to === other.to && one.pairEnd === other.pairEnd;

function scoresOf({ gop, gopTwice, gopNone, repGain, pairGop }: Scores): Scores {
  if (gop === undefined) return {};
  return repGain === undefined ? { gop, gopTwice, gopNone } : { gop, gopTwice, gopNone, repGain, pairGop };
}
