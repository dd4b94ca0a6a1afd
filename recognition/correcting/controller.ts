import type { WordVerdict } from '../judging/verdict';
import type { WordPlace } from '../quran/places';
import type { CorrectionIssue, IssueKind } from './issues';
import {
  type CorrectionThresholds,
  DEFAULT_CORRECTION_THRESHOLDS,
  isFirm,
  type RuledIssue,
  ruledWordIssues,
} from './word-issues';

export type CorrectionPhase = 'idle' | 'error' | 'retrying' | 'corrected';
/** "pass" acknowledges an issue without stopping the reciter. */
export type CorrectionAction =
  'retry' | 'stop_retry' | 'dismiss' | 'review_later' | 'close' | 'continue' | 'pass';
type CorrectionOutcome = 'corrected' | 'dismissed' | 'deferred';
export type RecognitionMode = 'tracking' | 'correction';

export type CorrectionState = {
  readonly phase: CorrectionPhase;
  /** The open or last correction, and where the reciter was then. */
  readonly issue: CorrectionIssue | null;
  readonly resume: WordPlace | null;
  /** Grows with each action, so that observations from before it are ignored. */
  readonly attempt: number;
  readonly outcome: CorrectionOutcome | null;
};

/** An issue must hold for half a second, and so must a clean retry. */
const PERSIST_FRAMES = 12;

type Step = { readonly phase: CorrectionPhase; readonly outcome: CorrectionOutcome | null };

/** What each action leads to. Actions that are missing here are refused. */
const STEPS: Readonly<Record<CorrectionPhase, Partial<Record<CorrectionAction, Step>>>> = {
  idle: {},
  error: {
    retry: { phase: 'retrying', outcome: null },
    dismiss: { phase: 'idle', outcome: 'dismissed' },
    review_later: { phase: 'idle', outcome: 'deferred' },
    close: { phase: 'idle', outcome: 'deferred' },
    pass: { phase: 'idle', outcome: 'deferred' },
  },
  retrying: {
    stop_retry: { phase: 'error', outcome: null },
    review_later: { phase: 'idle', outcome: 'deferred' },
    close: { phase: 'idle', outcome: 'deferred' },
  },
  corrected: {
    retry: { phase: 'retrying', outcome: null },
    review_later: { phase: 'idle', outcome: 'corrected' },
    close: { phase: 'idle', outcome: 'corrected' },
    continue: { phase: 'idle', outcome: 'corrected' },
  },
};

/** Raises one correction at a time from the words that may have been recited wrongly. */
export class CorrectionController {
  mode: RecognitionMode = 'tracking';
  thresholds: Partial<CorrectionThresholds> = DEFAULT_CORRECTION_THRESHOLDS;
  state: CorrectionState = { phase: 'idle', issue: null, resume: null, attempt: 0, outcome: null };

  /** Words that were already corrected or dismissed, and aren't raised again. */
  private readonly suppressed = new Set<number>();
  private readonly candidates = new Map<number, { kind: IssueKind; frame: number }>();
  /** Words that were already judged with their neighbours, so a pause doesn't check them again. */
  private seenSettled = new Set<number>();
  private notes: CorrectionIssue[] = [];
  private retryFrame: number | null = null;

  setMode(mode: RecognitionMode) {
    this.mode = mode;
    this.clearEvidence();
  }

  reset() {
    const { attempt } = this.state;
    this.state = { phase: 'idle', issue: null, resume: null, attempt: attempt + 1, outcome: null };
    this.suppressed.clear();
    this.seenSettled.clear();
    this.notes = [];
    this.clearEvidence();
  }

  /** Checks the verdicts at this frame. Returns true if the phase changed. */
  observe(verdicts: readonly WordVerdict[], resume: WordPlace, frame: number, attempt = this.state.attempt) {
    if (this.mode !== 'correction' || !Number.isFinite(frame) || attempt !== this.state.attempt) return false;
    if (this.state.phase === 'retrying') return this.observeRetry(verdicts, frame);
    if (this.state.phase !== 'idle') return false;

    const judged = new Set(
      verdicts.filter(({ state }) => state !== 'pending').map(({ wordIndex }) => wordIndex),
    );
    for (const word of judged)
      if ([word - 1, word + 1, word + 2].every((beside) => judged.has(beside))) this.seenSettled.add(word);

    const issues = this.issues(verdicts);
    const present = new Set(issues.map(({ issue }) => issue.wordIndex));
    for (const word of this.candidates.keys()) if (!present.has(word)) this.candidates.delete(word);
    for (const ruled of issues) {
      const { issue, rule } = ruled;
      const since = this.candidates.get(issue.wordIndex);
      if (!since || since.kind !== issue.kind || frame < since.frame) {
        this.candidates.set(issue.wordIndex, { kind: issue.kind, frame });
        continue;
      }
      const persistence = rule === 'gop' ? this.limits.gopPersistFrames : PERSIST_FRAMES;
      if (frame - since.frame >= persistence && !this.noted(ruled)) return this.open(issue, resume);
    }
    return false;
  }

  /** Checks the final verdicts at a pause. Returns true if a word must be corrected. */
  settle(verdicts: readonly WordVerdict[], resume: WordPlace) {
    const seen = this.seenSettled;
    this.seenSettled = new Set();
    const { settle, settleGop } = this.limits;
    if (this.mode !== 'correction' || this.state.phase !== 'idle' || !settle) return false;
    const issue = this.issues(verdicts)
      .filter(({ issue: { wordIndex } }) => !seen.has(wordIndex))
      .filter(({ issue: { kind }, rule }) => kind !== 'possible_vowel' || rule === 'slip')
      .filter(({ rule }) => rule !== 'gop' || settleGop)
      .sort((one, other) => one.issue.wordIndex - other.issue.wordIndex)
      .find((ruled) => !this.noted(ruled));
    return issue ? this.open(issue.issue, resume) : false;
  }

  /** Raises an issue that the caller found. */
  raise(issue: CorrectionIssue, resume: WordPlace) {
    const free = this.mode === 'correction' && this.state.phase === 'idle';
    return free && !this.suppressed.has(issue.wordIndex) && this.open(issue, resume);
  }

  act(action: CorrectionAction) {
    const { phase, issue, attempt } = this.state;
    const step = STEPS[phase][action];
    if (!step || !issue) return false;
    this.state = { ...this.state, ...step, attempt: attempt + 1 };
    if (step.phase === 'idle') this.suppressed.add(issue.wordIndex);
    this.clearEvidence();
    return true;
  }

  /** Returns new repetitions, for which the reciter isn't stopped, and forgets them. */
  takeNotes(): CorrectionIssue[] {
    const { notes } = this;
    this.notes = [];
    return notes;
  }

  /** Forgets what was seen so far. Call this when the reciter is lost or elsewhere. */
  clearEvidence() {
    this.candidates.clear();
    this.retryFrame = null;
  }

  private get limits(): CorrectionThresholds {
    return { ...DEFAULT_CORRECTION_THRESHOLDS, ...this.thresholds };
  }

  private issues(verdicts: readonly WordVerdict[]) {
    return ruledWordIssues(verdicts, this.limits).filter(
      ({ issue }) => !this.suppressed.has(issue.wordIndex),
    );
  }

  private open(issue: CorrectionIssue, resume: WordPlace) {
    const { attempt } = this.state;
    this.state = { phase: 'error', issue: { ...issue }, resume: { ...resume }, attempt, outcome: null };
    this.clearEvidence();
    return true;
  }

  private noted({ issue, rule }: RuledIssue) {
    if (rule !== 'repetition' || this.limits.repetitionMode !== 'note') return false;
    this.suppressed.add(issue.wordIndex);
    this.candidates.delete(issue.wordIndex);
    this.notes.push({ ...issue });
    return true;
  }

  private observeRetry(verdicts: readonly WordVerdict[], frame: number) {
    if (!this.isClean(verdicts)) {
      this.retryFrame = null;
      return false;
    }
    if (this.retryFrame === null || frame < this.retryFrame) this.retryFrame = frame;
    if (frame - this.retryFrame < PERSIST_FRAMES) return false;
    this.state = { ...this.state, phase: 'corrected', outcome: 'corrected' };
    return true;
  }

  /** Whether the ayah was recited well from its start through the word that was wrong. */
  private isClean(verdicts: readonly WordVerdict[]) {
    const { issue } = this.state;
    if (!issue) return false;
    const { vowelMargin, repetitionGain } = this.limits;
    const through = issue.word + Math.max(1, issue.words ?? 1);
    return Array.from({ length: through }, (_, place) => {
      const word = verdicts.find(
        ({ surah, ayah, word }) => surah === issue.surah && ayah === issue.ayah && word === place,
      );
      if (!word || !isFirm(word)) return false;
      const vowels = word.vowelErrors === 0 || word.vowelMargin < vowelMargin;
      return vowels && (word.repGain ?? -Infinity) < repetitionGain;
    }).every(Boolean);
  }
}
