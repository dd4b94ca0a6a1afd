import { type Config, DEFAULT_CONFIG } from '../config';
import type { Tracker } from '../following/tracker';
import type { CostTable } from '../quran/costs';
import { normalizedDistance } from '../quran/distance';
import type { FramePosteriors } from '../sound/posteriors';
import { OmissionFinder } from './omissions';
import { pausalPhonemes, stopBoundary } from './pausal';
import { WordScorer } from './scorer';
import { type SlipWatch, withSlips } from './slips';
import { type WordSpan, WordSpans } from './spans';
import type { WordState, WordVerdict } from './verdict';
import { vowelMismatches } from './vowels';

type Judgement = Pick<WordVerdict, 'distance' | 'margin' | 'vowelErrors' | 'vowelMargin'>;

/** Characters after a word that may still change its verdict, since its pause can begin there. */
const LOOK_AHEAD = 4;

/** Words that are further behind the reciter don't change any more. */
const LOOK_BACK = 100;

/** Judges each word that a tracker has followed. */
export class VerdictTracer {
  /** A final verdict this few words before an ayah's end counts the missing ones as left out. */
  anchorAyahEnd = 0;
  posteriors: FramePosteriors | null = null;
  slips: SlipWatch | null = null;

  private readonly spans: WordSpans;
  private readonly scorer: WordScorer;
  private readonly omissions: OmissionFinder;
  /** Verdicts that can't change any more unless a word is said again. */
  private readonly judged = new Map<number, { span: WordSpan; verdict: WordVerdict }>();
  /** Verdicts of skipped words, cached: a jump through a long surah skips thousands. */
  private readonly missed = new Map<number, WordVerdict>();
  /** Keeps the last result, since `verdicts` is called several times a step. */
  private lastResult = { to: '', verdicts: [] as readonly WordVerdict[] };
  /** Whether words were heard before those that `verdicts` returned last. */
  hasMore = false;
  private revision = -1;

  constructor(
    readonly tracker: Tracker,
    private readonly table: CostTable,
    private readonly cfg: Config = DEFAULT_CONFIG,
  ) {
    this.spans = new WordSpans(tracker, table);
    this.scorer = new WordScorer(tracker, this.spans);
    this.omissions = new OmissionFinder(tracker, this.spans, table);
  }

  get cursorWordIndex() {
    return this.tracker.cursorWordIndex;
  }

  get wentBack() {
    return this.spans.run > 0;
  }

  /** Returns the last words, in order, from the beginning of an ayah. `final`: the reciter has paused. */
  verdicts(final = false): readonly WordVerdict[] {
    const { heard, revision } = this.tracker;
    const question = [
      revision,
      heard.length,
      final,
      this.anchorAyahEnd,
      this.posteriors?.endFrame,
      !!this.slips,
    ].join();
    if (question !== this.lastResult.to) this.lastResult = { to: question, verdicts: this.judgeAll(final) };
    return this.lastResult.verdicts;
  }

  private judgeAll(final: boolean): readonly WordVerdict[] {
    const { tracker, spans, posteriors } = this;
    if (tracker.revision !== this.revision) {
      this.revision = tracker.revision;
      this.judged.clear();
      this.scorer.forget();
      this.omissions.forget();
    }
    spans.update(final && this.anchorAyahEnd > 0 ? (cell) => this.ayahEndCell(cell) : undefined);
    const [heard, last] = spans.range;
    const { startWord, ayahAtStart, cursorLocalWord } = tracker;
    // A reciter who begins in the middle of the first ayah has left out its beginning.
    const opened = ayahAtStart[startWord] === ayahAtStart[heard] ? Math.min(startWord, heard) : heard;
    let first = Math.max(opened, Math.min(cursorLocalWord, last) - LOOK_BACK);
    while (first > opened && ayahAtStart[first - 1] === ayahAtStart[first]) first--;
    this.hasMore = first > opened;
    const verdicts: WordVerdict[] = [];
    for (let word = first; word <= last; word++) {
      const verdict = this.verdict(word, final, word >= first && word < last);
      if (verdict) verdicts.push(verdict);
    }
    const scored = posteriors
      ? verdicts.map((verdict) => this.scorer.scored(this.withOmission(verdict), posteriors))
      : verdicts;
    return this.slips ? withSlips(scored, tracker, this.slips) : scored;
  }

  /** Adds to a doubtful word whether it was left out, or is still to come after a repeated one. */
  private withOmission(verdict: WordVerdict): WordVerdict {
    if (verdict.state === 'ok' || verdict.state === 'pending') return verdict;
    const word = verdict.wordIndex - this.tracker.firstWord;
    const isAwaited = this.omissions.isRepeated(word);
    return { ...verdict, isAwaited, leftOut: isAwaited ? null : this.omissions.find(word) };
  }

  private verdict(word: number, final: boolean, between: boolean): WordVerdict | null {
    const span = this.spans.of(word);
    const pending = this.isPending(word, span, final);
    if (!span) return pending || !between ? null : this.passedOver(word);
    const known = this.judged.get(word);
    if (known && !pending && same(known.span, span)) return known.verdict;

    const length = this.lengthOf(word);
    const heard = span.to - span.from;
    const heardRatio = length ? heard / length : 0;
    if (!pending && heard < this.cfg.minHeardFraction * length) {
      return between ? { ...this.place(word), state: 'skipped', heardRatio, ...SKIPPED } : null;
    }
    const judgement = this.judge(word, span);
    if (pending) return { ...this.place(word), state: 'pending', heardRatio, ...judgement, ...NO_VOWELS };
    const verdict = { ...this.place(word), state: this.stateOf(judgement), heardRatio, ...judgement };
    if (span.to + LOOK_AHEAD < this.tracker.heard.length) this.judged.set(word, { span, verdict });
    return verdict;
  }

  private passedOver(word: number): WordVerdict {
    const known = this.missed.get(word);
    if (known) return known;
    const verdict = { ...this.place(word), state: 'skipped' as const, heardRatio: 0, ...SKIPPED };
    this.missed.set(word, verdict);
    return verdict;
  }

  /** Whether it is too early to judge a word. */
  private isPending(word: number, span: WordSpan | undefined, final: boolean) {
    const { tracker, cfg } = this;
    const cursor = Math.max(0, tracker.cursorLocalWord);
    if (!final && word === cursor && !tracker.reachedEnd) return true;
    if (!span) return false;
    if (!final && span.to > tracker.heard.length - cfg.commitDwell) return true;
    // The reciter has gone back and will say it again.
    return span.run < this.spans.run && word >= cursor;
  }

  private stateOf({ distance, margin }: Judgement): WordState {
    if (distance <= this.cfg.okDistance) return 'ok';
    // Without confidence in the sounds, the word isn't called wrong.
    return distance <= this.cfg.unsureDistance || margin < this.cfg.minMargin ? 'unsure' : 'wrong';
  }

  private judge(word: number, { from, to }: WordSpan): Judgement {
    const { table, cfg } = this;
    const { corpus, heard, firstWord } = this.tracker;
    const index = firstWord + word;
    const said = (end: number) =>
      heard
        .slice(from, end)
        .map(({ ch }) => ch)
        .join('');
    const away = (text: string, sounds: string) =>
      text === sounds ? 0 : normalizedDistance(table.encode(text), table.encode(sounds), table);

    let text = said(to);
    let expected = corpus.wordPhonemes(index);
    let distance = away(text, expected);
    if (distance > cfg.okDistance) {
      const stopped = pausalPhonemes(expected, corpus.plain[index], this.endsAyah(index));
      const stop = stopped === null ? -1 : stopBoundary(heard, from, to, cfg.settleFrames);
      if (stopped !== null && stop >= 0) {
        text = said(stop);
        const stoppedDistance = away(text, stopped);
        if (stoppedDistance < distance) {
          distance = stoppedDistance;
          expected = stopped;
        }
      }
    }
    const margins = heard.slice(from, to).reduce((sum, { margin }) => sum + margin, 0);
    const vowels = vowelMismatches(heard, from, text, expected, table);
    return {
      distance,
      margin: margins / (to - from),
      vowelErrors: vowels.errors,
      vowelMargin: vowels.margin,
    };
  }

  private place(word: number) {
    const { corpus, firstWord } = this.tracker;
    const wordIndex = firstWord + word;
    return {
      surah: corpus.wordSurah[wordIndex],
      ayah: corpus.wordAyah[wordIndex],
      word: corpus.wordInAyah[wordIndex],
      wordIndex,
      sounds: this.lengthOf(word),
    };
  }

  private lengthOf(word: number) {
    const { corpus, firstWord } = this.tracker;
    return corpus.wordStart[firstWord + word + 1] - corpus.wordStart[firstWord + word];
  }

  private endsAyah(index: number) {
    const { corpus } = this.tracker;
    return corpus.wordInAyah[index] === corpus.ayahWordCount(this.tracker.surah, corpus.wordAyah[index]) - 1;
  }

  /** The end of the cell's ayah, when only its last words are missing. */
  private ayahEndCell(cell: number) {
    const { len, ayahAtStart, wordStarts } = this.tracker;
    if (cell <= 0 || cell >= len) return cell;
    const word = this.tracker.wordOfCell(cell);
    let next = word;
    while (next < ayahAtStart.length && ayahAtStart[next] === ayahAtStart[word]) next++;
    if (next - word > this.anchorAyahEnd) return cell;
    return next < wordStarts.length ? wordStarts[next] : len;
  }
}

const NO_VOWELS = { vowelErrors: 0, vowelMargin: 0 };
const SKIPPED = { distance: 1, margin: 0, ...NO_VOWELS };

const same = (one: WordSpan, other: WordSpan) =>
  one === other || (one.from === other.from && one.to === other.to);
