import type { Config } from '../config';
import type { CorrectionController } from '../correcting/controller';
import { AYAH_ISSUE_KINDS, type CorrectionIssue } from '../correcting/issues';
import type { RecitationEngine } from '../engine/engine';
import type { Tracker } from '../following/tracker';
import type { QuranCorpus } from '../quran/corpus';
import type { AyahPlace, Passage, WordPlace } from '../quran/places';
import type { CtcToken } from '../sound/decoder';
import type { SessionEvent } from './events';
import { ayahKey } from './tallies';

/** What `Corrections` reads of the recitation that it checks. */
export type CheckedRecitation = {
  readonly engine: RecitationEngine;
  readonly cursor: WordPlace | null;
  readonly expected: Passage | null;
  readonly stopping: boolean;
  readonly framesDecoded: number;
  /** Keys of the ayahs that were reported as recited. */
  readonly matched: ReadonlySet<string>;
  /** Adds the words that the engine follows to the tallies. */
  countWords(): void;
};

/** With at least this share of its words heard, an ayah between two others is called unclear, not skipped. */
export const AYAH_HEARD_FRACTION = 0.5;

/** How long an ayah must seem skipped, while the reciter goes on, before it is reported. */
const SKIP_FRAMES = 12;
/** A sound held for this many counts looks like a pause, so wait up to this many frames for each count. */
const HELD = 4;
const COUNT_FRAMES = 12;

/** Stops a recitation at the first word or ayah that seems wrong, in correction mode. */
export class Corrections {
  private lastMatch: AyahPlace | null = null;
  private readonly raised = new Set<string>();
  private suspectedSkip: { key: string; frame: number } | null = null;
  /** Follows the reciter while they try an ayah again. */
  private practice: RecitationEngine | null = null;

  constructor(
    private readonly controller: CorrectionController,
    private readonly corpus: QuranCorpus,
    private readonly cfg: Config,
    private readonly recitation: CheckedRecitation,
  ) {}

  get practiceEngine() {
    return this.practice;
  }

  /** Forgets the evidence of the old place. Call this when the engine moves. */
  startAnew() {
    this.controller.clearEvidence();
    this.lastMatch = null;
  }

  /** Call this after each step: looks for a wrong word or an ayah that was left out. */
  observe(): SessionEvent[] {
    const { engine, cursor, framesDecoded, stopping } = this.recitation;
    const { tracer } = engine;
    if (stopping || !cursor || !tracer || !this.isTrusted(tracer.tracker)) {
      this.controller.clearEvidence();
      this.suspectedSkip = null;
      return [];
    }
    const verdicts = tracer.verdicts(this.hasPaused(tracer.tracker));
    const raised = this.controller.observe(verdicts, cursor, framesDecoded);
    const notes = this.noteMessages();
    if (!raised) return [...notes, ...this.checkSkippedAyah(false)];
    this.recitation.countWords();
    return [...notes, this.correctionMessage()];
  }

  /** Call this at a pause and at the end: looks for mistakes in the final verdicts. */
  settleCorrection(): SessionEvent[] {
    if (this.practice) return [];
    const { engine, cursor } = this.recitation;
    const tracer = engine.tracer ?? engine.alignBuffer();
    if (!tracer || (engine.tracer && (tracer.tracker.lost || !cursor))) return [];
    const at = engine.tracer && cursor ? cursor : this.placeOf(tracer.cursorWordIndex);
    const raised = this.controller.settle(tracer.verdicts(true), at);
    const notes = this.noteMessages();
    if (!raised) return [...notes, ...this.checkSkippedAyah(true, tracer.tracker)];
    this.recitation.countWords();
    return [...notes, this.correctionMessage()];
  }

  /** Call this after each recited ayah: checks whether the one before it was left out. */
  checkAyahGap({ surah, ayah }: AyahPlace): SessionEvent[] {
    const { lastMatch } = this;
    const { cursor, stopping, expected, matched, engine } = this.recitation;
    this.lastMatch = { surah, ayah };
    if ((stopping && !expected) || !cursor) return [];
    if (lastMatch?.surah !== surah || ayah !== lastMatch.ayah + 2) return [];
    const between = { surah, ayah: ayah - 1 };
    const key = ayahKey(between);
    if (matched.has(key) || this.raised.has(key)) return [];
    const words = engine.tracer?.verdicts(true).filter((word) => ayahKey(word) === key) ?? [];
    const heard = words.reduce((sum, { heardRatio }) => sum + Math.min(1, Math.max(0, heardRatio)), 0);
    const share = heard / Math.max(1, this.corpus.ayahWordCount(surah, between.ayah));
    const kind = share >= AYAH_HEARD_FRACTION ? 'unclear_ayah' : 'possible_skipped_ayah';
    return this.raiseAyah(between, kind, cursor);
  }

  /** Lets another engine follow the ayah that is tried again. */
  startRetry(engine: RecitationEngine, { surah, ayah }: AyahPlace) {
    engine.track(surah, ayah);
    this.practice = engine;
  }

  endRetry() {
    this.practice = null;
  }

  /** Follows a step of the retry. Nothing of it counts as recited. */
  retry(engine: RecitationEngine, tokens: readonly CtcToken[]): SessionEvent[] {
    const { framesDecoded } = this.recitation;
    engine.feed(tokens, framesDecoded);
    const { tracer } = engine;
    const { resume } = this.controller.state;
    if (!tracer || !resume || !this.isTrusted(tracer.tracker)) {
      this.controller.clearEvidence();
      return [];
    }
    const verdicts = tracer.verdicts(tokens.length === 0 && this.hasPaused(tracer.tracker));
    const corrected = this.controller.observe(verdicts, resume, framesDecoded);
    return corrected ? [...this.noteMessages(), this.correctionMessage()] : this.noteMessages();
  }

  /** Reports an issue that the controller has just raised. */
  reportIssue(issue: CorrectionIssue): SessionEvent[] {
    if (AYAH_ISSUE_KINDS.has(issue.kind)) this.raised.add(ayahKey(issue));
    this.recitation.countWords();
    return [this.correctionMessage()];
  }

  wasRaised(key: string) {
    return this.raised.has(key);
  }

  correctionMessage(): SessionEvent {
    const { state } = this.controller;
    const { issue } = state;
    const totalWords = issue ? this.corpus.ayahWordCount(issue.surah, issue.ayah) : 0;
    return { type: 'correction', state, totalWords };
  }

  private checkSkippedAyah(final: boolean, tracker?: Tracker): SessionEvent[] {
    const { engine, cursor, expected } = this.recitation;
    if (this.controller.mode !== 'correction' || !expected || !(cursor || final)) return [];
    const ayah = engine.skippedAyah(tracker) ?? this.missingAyah();
    const key = ayah && ayahKey(ayah);
    if (!key || this.raised.has(key)) {
      this.suspectedSkip = null;
      return [];
    }
    if (!final && !this.seemsSkippedFor(key, SKIP_FRAMES)) return [];
    this.suspectedSkip = null;
    return this.raiseAyah(ayah, 'possible_skipped_ayah', cursor ?? { ...ayah, word: 0 });
  }

  private missingAyah(): AyahPlace | null {
    const { tracer } = this.recitation.engine;
    const verdicts = tracer?.verdicts(this.hasPaused(tracer.tracker)) ?? [];
    return verdicts.find((word) => word.leftOut === 'ayah' && !this.raised.has(ayahKey(word))) ?? null;
  }

  private seemsSkippedFor(key: string, frames: number) {
    const { framesDecoded } = this.recitation;
    const known = this.suspectedSkip?.key === key && this.suspectedSkip.frame <= framesDecoded;
    if (!known) this.suspectedSkip = { key, frame: framesDecoded };
    return framesDecoded - (this.suspectedSkip?.frame ?? framesDecoded) >= frames;
  }

  private raiseAyah(place: AyahPlace, kind: CorrectionIssue['kind'], resume: WordPlace): SessionEvent[] {
    const { surah, ayah } = place;
    const wordIndex = this.corpus.ayahFirstWord(surah, ayah);
    const words = this.corpus.ayahWordCount(surah, ayah);
    const issue = { surah, ayah, word: 0, wordIndex, kind, words };
    return this.controller.raise(issue, resume) ? this.reportIssue(issue) : [];
  }

  private noteMessages(): SessionEvent[] {
    return this.controller.takeNotes().map((issue) => ({ type: 'correction_note', issue }));
  }

  private isTrusted(tracker: Tracker) {
    const { holdWindow, holdRate } = this.cfg;
    return !tracker.lost && (tracker.costRate(holdWindow) ?? 0) < holdRate;
  }

  /** Waits longer where a held sound comes next: the model hears it only at its end. */
  private hasPaused({ heard, nextHeld }: Tracker) {
    const last = heard.at(-1);
    const patience = this.cfg.settleFrames + (nextHeld >= HELD ? nextHeld * COUNT_FRAMES : 0);
    return !!last && this.recitation.framesDecoded - last.frame >= patience;
  }

  private placeOf(wordIndex: number): WordPlace {
    const { wordSurah, wordAyah, wordInAyah } = this.corpus;
    return { surah: wordSurah[wordIndex], ayah: wordAyah[wordIndex], word: wordInAyah[wordIndex] };
  }
}
