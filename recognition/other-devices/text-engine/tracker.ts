import { SAMPLE_RATE } from '../../config';
import type { AyahPlace } from '../../quran/places';
import type { SessionEvent, VerseMatch } from '../../session/events';
import type { AcousticLogProbs } from './ctc-scores';
import { handleDiscovery } from './discovery';
import { handleTracking } from './following';
import { StreamingHypothesis } from './hypothesis';
import { refKey } from './ref-key';
import { normalizeStreamingConfig, type StreamingConfig } from './streaming-config';
import type { MatchedVerse } from './verse-candidates';
import type { QuranDB, VerseRecord } from './verse-database';

export type TranscribeResult = {
  readonly text: string;
  readonly rawPhonemes: string;
  readonly tokenIds: readonly number[];
  readonly acoustic?: AcousticLogProbs;
  /** A match that the transcription is sure of. */
  readonly championMatch?: MatchedVerse;
};

/** Explains a decision of the tracker, for debugging. */
export type TrackerDiagnostic = { readonly type: string } & Readonly<Record<string, unknown>>;

/** The last verse taken as recited, the one before it, and how sure that is. */
export type Emitted = {
  readonly last: (AyahPlace & { readonly text: string }) | null;
  readonly previous: (AyahPlace & { readonly text: string }) | null;
  readonly evidence: {
    readonly confidence: number;
    readonly acousticMargin: number;
    readonly strong: boolean;
  } | null;
};

/** The verse that is followed word by word. */
export type Followed = {
  readonly verse: VerseRecord;
  /** The tokens up to the end of each word. */
  readonly prefixes: readonly { readonly wordIndex: number; readonly ids: readonly number[] }[];
  lastWord: number;
  advanced: boolean;
  staleCycles: number;
};

/** The next verse's match, reported only once the reciter is heard in it. */
export type Held = {
  readonly message: VerseMatch;
  readonly margin: number;
  readonly before: Emitted;
  readonly since: number;
};

/** Follows a reciter by transcribing the last seconds again and again. */
export class RecitationTracker {
  config: StreamingConfig;
  window = new Float32Array();
  /** Samples since the last transcription, silent ones in a row, and all ever. */
  fresh = 0;
  silence = 0;
  total = 0;
  hasSpeech = false;
  emitted: Emitted = { last: null, previous: null, evidence: null };
  leader: { readonly key: string; readonly count: number } | null = null;
  cyclesSinceCommit = Infinity;
  autoAdvances = 0;
  lastRaw: string | null = null;
  followed: Followed | null = null;
  held: Held | null = null;

  private flushed = false;
  private readonly hypothesis = new StreamingHypothesis();

  constructor(
    readonly db: QuranDB,
    readonly transcribe: (samples: Float32Array) => Promise<TranscribeResult>,
    private readonly options: {
      readonly config?: Partial<StreamingConfig>;
      readonly onDiagnostic?: (diagnostic: TrackerDiagnostic) => void;
    } = {},
  ) {
    this.config = normalizeStreamingConfig(options.config);
  }

  setConfig(config: Partial<StreamingConfig>) {
    this.config = normalizeStreamingConfig(config);
  }

  async feed(samples: Float32Array): Promise<SessionEvent[]> {
    const { config } = this;
    this.total += samples.length;
    this.fresh += samples.length;
    this.keep(samples, this.followed ? config.trackingMaxWindowSec : config.discoveryMaxWindowSec);
    if (loudness(samples) < config.silenceRmsThreshold) this.silence += samples.length;
    else {
      this.silence = 0;
      this.hasSpeech = true;
      this.flushed = false;
    }
    const final =
      this.hasSpeech && !this.flushed && this.silence >= this.samplesForSeconds(config.finalSilenceSec);
    const events = await (this.followed
      ? handleTracking(this, this.followed, final)
      : handleDiscovery(this, final));
    for (const event of events) this.hypothesis.observe(event);
    if (!final) return events;

    const sequence = this.hypothesis.finalize();
    this.flushed = true;
    const mode = this.followed ? 'tracking' : 'discovery';
    this.emitDiagnostic('flush', { mode, duration_sec: this.window.length / SAMPLE_RATE });
    if (!this.followed) this.resetUtterance();
    return sequence ? [...events, sequence] : events;
  }

  samplesForSeconds(seconds: number) {
    return Math.max(1, Math.floor(seconds * SAMPLE_RATE + 0.5));
  }

  /** Whether an ayah is one of the three after the last one. */
  isContinuation({ surah, ayah }: AyahPlace) {
    const { last } = this.emitted;
    return last?.surah === surah && ayah > last.ayah && ayah <= last.ayah + 3;
  }

  enterTracking(verse: VerseRecord) {
    const { word_token_ends = [], phoneme_token_ids = [] } = verse;
    const prefixes = word_token_ends
      .map((end, wordIndex) => ({ wordIndex, ids: phoneme_token_ids.slice(0, end) }))
      .filter(({ ids }) => ids.length);
    this.followed = { verse, prefixes, lastWord: -1, advanced: false, staleCycles: 0 };
    this.retainTailAfterCommit();
  }

  /** Returns to searching. Drops a held match: that verse was never recited. */
  exitTracking() {
    if (this.held) {
      this.emitted = this.held.before;
      this.autoAdvances = 0;
    }
    this.held = null;
    this.followed = null;
  }

  /** Takes back a verse that was reported with little evidence and then not followed. */
  rollbackWeakCommit(reason: string) {
    const { previous, evidence } = this.emitted;
    if (evidence?.strong || this.followed?.advanced) return;
    this.emitted = { last: previous, previous, evidence: null };
    this.emitDiagnostic('rollback', { reason, restored_ref: previous && refKey(previous) });
  }

  /** Begins a new stretch with the end of the last one. */
  retainTailAfterCommit() {
    const { tailAfterPendingAdvanceSec, tailAfterCommitSec } = this.config;
    if (this.emitted.evidence?.strong) {
      const tail = this.samplesForSeconds(this.held ? tailAfterPendingAdvanceSec : tailAfterCommitSec);
      this.window = this.window.slice(-tail);
    }
    this.fresh = 0;
    this.silence = 0;
    this.hasSpeech = this.window.length > 0;
    this.flushed = false;
  }

  emitDiagnostic = (type: string, fields: Readonly<Record<string, unknown>>) =>
    this.options.onDiagnostic?.({ type, ...fields });

  private keep(samples: Float32Array, seconds: number) {
    const joined = new Float32Array(this.window.length + samples.length);
    joined.set(this.window);
    joined.set(samples, this.window.length);
    this.window = joined.slice(-this.samplesForSeconds(seconds));
  }

  private resetUtterance() {
    this.window = new Float32Array();
    this.fresh = 0;
    this.silence = 0;
    this.hasSpeech = false;
    this.flushed = false;
    this.leader = null;
    this.lastRaw = null;
    this.hypothesis.reset();
  }
}

const loudness = (samples: Float32Array) =>
  samples.length ? Math.sqrt(samples.reduce((sum, sample) => sum + sample ** 2, 0) / samples.length) : 0;
