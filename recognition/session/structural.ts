import { SAMPLE_RATE } from '../config';
import type { CorrectionController } from '../correcting/controller';
import type { CorrectionIssue } from '../correcting/issues';
import type { QuranCorpus } from '../quran/corpus';
import type { AyahPlace, Passage, WordPlace } from '../quran/places';
import type { CtcToken } from '../sound/decoder';
import {
  AYAH_ORDER_PARAMS,
  AYAH_ORDER_RULE,
  AYAH_ORDER_RULE_GUARDED,
  ayahOrderCandidate,
  ayahOrderFlags,
  ayahOrderWindow,
  type StructuralFlag,
} from '../structure/ayah-order';
import { EMPTY_INDEX, type StructuralIndexData } from '../structure/index-data';
import type { LoggedToken } from '../structure/segments';
import { similarVerseCandidates, similarVerseEligible, similarVersePick } from '../structure/similar-verse';
import { ayahKey } from './tallies';

export type StructuralOptions = {
  /** Looks for ayahs that were left out; "guarded" is more careful. */
  readonly ayahOrder?: boolean | 'guarded';
  /** Looks for words of an ayah that reads alike. */
  readonly similarVerse?: boolean;
  /** Ignores changed words next to an ayah that was left out. */
  readonly suppressNearSkip?: boolean;
  /** Checks at each pause, or only when the recitation stops. */
  readonly timing?: 'pause' | 'stop';
  readonly index?: StructuralIndexData;
};

export const DEFAULT_STRUCTURAL: StructuralOptions = { ayahOrder: true, similarVerse: true, timing: 'stop' };

/** A long recitation is checked in blocks of two minutes. */
const BLOCK_SECONDS = 120;
/** About ten minutes: the work grows with the square of what was heard. */
const MOST_TOKENS = 3000;

/** What the rules need to know about the recitation. */
export type RecitationFacts = {
  readonly expected: Passage | null;
  /** The ayahs that count as recited, in order. */
  readonly ayahs: (final: boolean) => readonly AyahPlace[];
  readonly cursor: WordPlace | null;
  readonly framesDecoded: number;
  readonly pendingFrame: number | null;
  /** Whether a whole-ayah issue was raised already. */
  readonly wasRaised: (key: string) => boolean;
};

/** Finds mistakes that only the whole recitation shows. Keeps its own log, clock and queue for one recitation. */
export class StructuralWatch {
  private readonly tokens: LoggedToken[] = [];
  private absFrames = 0;
  private samples = 0;
  private evaluated = 0;
  private block = { from: 0, since: 0, checkedAyahs: new Set<string>() };
  private readonly reported = { order: new Set<string>(), similar: new Set<string>() };
  private lastOrder = new Set<string>();
  private readonly skips: AyahPlace[] = [];
  private pending: StructuralFlag[] = [];
  private readonly issues: CorrectionIssue[] = [];

  constructor(
    private readonly options: StructuralOptions,
    private readonly corpus: QuranCorpus,
    private readonly controller: CorrectionController,
  ) {}

  get seconds() {
    return this.samples / SAMPLE_RATE;
  }

  /** Counts all sound that was fed, also what the session dropped. */
  countSamples(count: number) {
    this.samples += count;
  }

  /** Logs the sounds of a step. Unlike the decoder's frames, those of the log are never reset. */
  log(tokens: readonly CtcToken[], frames: number, framesDecoded: number) {
    this.absFrames += frames;
    const offset = this.absFrames - framesDecoded;
    for (const { sym, frame } of tokens) this.tokens.push({ sym, frame: offset + frame, t: this.seconds });
  }

  note(issue: CorrectionIssue) {
    this.issues.push(issue);
  }

  /** Call this after each step. Returns the issue that it raised, or null. */
  tick(facts: RecitationFacts, final: boolean): CorrectionIssue | null {
    if (this.controller.mode !== 'correction') return null;
    if (final ? this.tokens.length > 0 : this.hasPaused(facts)) this.evaluate(facts, final);
    return this.raise(facts);
  }

  /** Raises the oldest flag that the controller accepts. */
  raise({ cursor, wasRaised }: RecitationFacts): CorrectionIssue | null {
    while (this.controller.state.phase === 'idle') {
      const [flag, ...others] = this.pending;
      if (!flag) return null;
      this.pending = others;
      const { surah, ayah, word, kind, source } = flag;
      const whole = kind === 'possible_skipped_ayah';
      if (whole && wasRaised(ayahKey(flag))) continue;
      const wordIndex = this.corpus.ayahFirstWord(surah, ayah) + word;
      const issue = { surah, ayah, word, wordIndex, kind, source };
      const full = whole ? { ...issue, words: this.corpus.ayahWordCount(surah, ayah) } : issue;
      if (this.controller.raise(full, cursor ?? { surah, ayah, word })) return full;
    }
    return null;
  }

  private hasPaused({ framesDecoded, pendingFrame }: RecitationFacts) {
    const last = this.tokens.at(-1);
    if (this.options.timing !== 'pause' || !last || this.tokens.length === this.evaluated) return false;
    const { gap } = AYAH_ORDER_PARAMS;
    const open = pendingFrame === null ? Infinity : this.absFrames - framesDecoded + pendingFrame;
    return this.absFrames - last.frame >= gap && open - last.frame >= gap;
  }

  private evaluate(facts: RecitationFacts, final: boolean) {
    this.evaluated = this.tokens.length;
    const tokens = this.tokens.slice(this.block.from);
    if (tokens.length > MOST_TOKENS) return;
    const ayahs = facts.ayahs(final).filter((ayah) => !this.block.checkedAyahs.has(ayahKey(ayah)));
    const isPast = ({ surah, ayah }: AyahPlace) =>
      ayahs.some((one) => one.surah === surah && one.ayah > ayah);
    if (this.options.ayahOrder) this.checkOrder(facts, tokens, ayahs, (flag) => final || isPast(flag), final);
    if (this.options.similarVerse) this.checkWords(facts, tokens, ayahs, isPast, final);
    if (final || this.seconds - this.block.since <= BLOCK_SECONDS) return;
    const checkedAyahs = new Set([...this.block.checkedAyahs, ...ayahs.map(ayahKey)]);
    this.block = { from: this.tokens.length, since: this.seconds, checkedAyahs };
  }

  private checkOrder(
    { expected, wasRaised }: RecitationFacts,
    tokens: readonly LoggedToken[],
    ayahs: readonly AyahPlace[],
    isReady: (flag: StructuralFlag) => boolean,
    final: boolean,
  ) {
    const { corpus, options } = this;
    const window = ayahOrderWindow(corpus, expected, ayahs[0]);
    const candidate = ayahOrderCandidate(corpus, options.index ?? EMPTY_INDEX, tokens, window);
    const rule = options.ayahOrder === 'guarded' ? AYAH_ORDER_RULE_GUARDED : AYAH_ORDER_RULE;
    const flags = ayahOrderFlags(candidate, rule);
    const before = this.lastOrder;
    this.lastOrder = new Set(flags.map(ayahKey));
    for (const flag of flags) {
      const key = ayahKey(flag);
      if (this.reported.order.has(key) || !isReady(flag) || !(final || before.has(key))) continue;
      this.reported.order.add(key);
      const known = [...this.issues, ...this.pending].some(
        (one) => ayahKey(one) === key && one.kind !== 'possible_repetition',
      );
      if (known || wasRaised(key)) continue;
      this.skips.push({ surah: flag.surah, ayah: flag.ayah });
      this.pending.push(flag);
    }
  }

  private checkWords(
    { expected }: RecitationFacts,
    tokens: readonly LoggedToken[],
    ayahs: readonly AyahPlace[],
    isPast: (ayah: AyahPlace) => boolean,
    final: boolean,
  ) {
    const slots = expected ? ayahOrderWindow(this.corpus, expected, undefined) : ayahs;
    const index = this.options.index ?? EMPTY_INDEX;
    const seconds = this.seconds - this.block.since;
    const skips = [...this.skips, ...this.issues.filter(({ kind }) => kind === 'possible_skipped_ayah')];
    const candidates = similarVerseCandidates(
      this.corpus,
      index,
      tokens,
      slots,
      !!expected,
      seconds,
      similarVerseEligible,
    );
    for (const picked of similarVersePick(candidates)) {
      const { surah, ayah, word, kind, slot } = picked;
      const key = ayahKey(picked);
      const ready = final || (expected ? isPast(slots[slot]) : slot < slots.length - 1);
      if (this.reported.similar.has(key) || !ready) continue;
      const raised = this.issues.some(
        (issue) => !issue.source && ayahKey(issue) === key && Math.abs(issue.word - word) <= 1,
      );
      const nearSkip = skips.some((skip) => skip.surah === surah && Math.abs(skip.ayah - ayah) <= 1);
      if (raised || (nearSkip && this.options.suppressNearSkip !== false)) continue;
      this.reported.similar.add(key);
      this.pending.push({ kind, surah, ayah, word, atSeconds: picked.at ?? 0, source: 'similar_verse' });
    }
  }
}
