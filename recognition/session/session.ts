import { type Config, DEFAULT_CONFIG, FRAME_SHIFT, SAMPLE_RATE, ZIPFORMER_HOP } from '../config';
import { type CorrectionAction, CorrectionController, type RecognitionMode } from '../correcting/controller';
import type { RecitationEngine } from '../engine/engine';
import { A0W_SLIP_HEAD, type SlipMode, slipThreshold } from '../judging/slips';
import type { WordVerdict } from '../judging/verdict';
import { type CorpusJson, QuranCorpus } from '../quran/corpus';
import { costTable } from '../quran/costs';
import type { Passage } from '../quran/places';
import { QuranIndex } from '../quran/search';
import { FALLBACK_MAX_DISTANCE } from '../quran/whole-ayah';
import { GreedyCtcDecoder } from '../sound/decoder';
import { EncoderFrames } from '../sound/encoder-frames';
import { KaldiFbank } from '../sound/filterbank';
import { FramePosteriors } from '../sound/posteriors';
import type { RunnerOutput, ZipformerRunner } from '../sound/runner';
import { BLANK_ID, TOKENS } from '../sound/tokens';
import type { SessionEvent } from './events';
import { Recital, type RecitalSession } from './recital';
import { DEFAULT_STRUCTURAL, type StructuralOptions } from './structural';
import { GAP_MAX_WORDS, MIN_WORD_FRACTION } from './tallies';
import { NO_TEXTS, type VerseTexts } from './verse-texts';

export type SessionSettings = {
  readonly config?: Partial<Config>;
  /** Seconds of silence that end a recitation. */
  readonly tailSeconds?: number;
  /** The share of an ayah's words that make it count as recited. */
  readonly minWordFraction?: number;
  readonly stayOnSurah?: boolean;
  /** Names the closest ayah when a recitation was too short to be followed. */
  readonly enableFallback?: boolean;
  readonly fallbackMaxDistance?: number;
  /** Lets `verses` hold short ayahs between two recited ones. */
  readonly allowGaps?: boolean;
  readonly gapMaxWords?: number;
  readonly onEvent?: (event: SessionEvent) => void;
  /** Also sends an event for each place that is found or lost. */
  readonly debug?: boolean;
  /** Looks for slips in the model's inner frames; true is "strict". */
  readonly slipHead?: boolean | SlipMode;
  /** Looks for errors in the recitation as a whole, in correction mode; on unless false. */
  readonly structural?: StructuralOptions | boolean | null;
};

const DEFAULTS = {
  tailSeconds: 2,
  minWordFraction: MIN_WORD_FRACTION,
  stayOnSurah: false,
  enableFallback: true,
  fallbackMaxDistance: FALLBACK_MAX_DISTANCE,
  allowGaps: false,
  gapMaxWords: GAP_MAX_WORDS,
  debug: false,
};

/** Sound is handled in steps of one run of the model, so that the result doesn't depend on the pieces it comes in. */
const STEP = ZIPFORMER_HOP * FRAME_SHIFT;

/**
 * Listens to a recitation: sound in, events out. One call at a time; each gives its events when it is done, and to
 * `onEvent` before.
 */
export class ZipformerSession implements RecitalSession {
  /** Both may be replaced by a native listener that does their work. */
  fbank: Pick<KaldiFbank, 'acceptWaveform' | 'inputFinished' | 'reset'> = new KaldiFbank();
  runner: Pick<ZipformerRunner, 'io' | 'accept' | 'reset'>;

  readonly cfg: Config;
  readonly settings: typeof DEFAULTS;
  readonly corpus: QuranCorpus;
  readonly table = costTable();
  readonly index: QuranIndex;
  readonly controller = new CorrectionController();
  expected: Passage | null = null;
  structural: StructuralOptions | null;

  private readonly onEvent?: (event: SessionEvent) => void;
  private readonly decoder = new GreedyCtcDecoder(TOKENS, BLANK_ID);
  private readonly posteriors: FramePosteriors;
  private readonly slips = { head: A0W_SLIP_HEAD, frames: new EncoderFrames() };
  private slipMode: SlipMode | null;
  /** False while the model gives no inner frames. */
  private slipLive = true;
  private recital: Recital;
  /** Sound that doesn't fill a step yet. */
  private readonly waiting = new Float32Array(STEP);
  private waitingLength = 0;

  constructor(
    runner: Pick<ZipformerRunner, 'io' | 'accept' | 'reset'>,
    corpus: CorpusJson,
    readonly texts: VerseTexts = NO_TEXTS,
    { config, onEvent, slipHead, structural = DEFAULT_STRUCTURAL, ...settings }: SessionSettings = {},
  ) {
    this.runner = runner;
    this.onEvent = onEvent;
    this.structural = rulesOf(structural);
    this.slipMode = slipHead === true ? 'strict' : slipHead || null;
    this.cfg = { ...DEFAULT_CONFIG, ...withoutEmpty(config ?? {}) };
    this.settings = { ...DEFAULTS, ...withoutEmpty(settings) };
    this.posteriors = new FramePosteriors(runner.io.vocabSize);
    this.corpus = new QuranCorpus(corpus);
    this.index = new QuranIndex(this.corpus, this.cfg, this.table);
    this.recital = new Recital(this);
  }

  get pendingFrame() {
    return this.decoder.pendingFrame;
  }

  get framesDecoded() {
    return this.decoder.framesDecoded;
  }

  /** All sounds since the last reset. */
  get transcript() {
    return this.recital.transcript;
  }

  /** The word counts of each ayah, in the order in which they were heard. */
  get tallies() {
    return this.recital.tallies;
  }

  /** The ayahs that count as recited. */
  get verses() {
    return this.recital.verses;
  }

  /** The recited ayahs up to the last sound. The next sounds may still show that one was another ayah. */
  get recited() {
    return this.recital.recited;
  }

  get engineState() {
    return this.recital.engine.state;
  }

  get config() {
    return this.cfg;
  }

  /** The current verdicts of the last words. */
  verdicts(): readonly WordVerdict[] {
    const { engine, corrections } = this.recital;
    return (corrections.practiceEngine ?? engine).tracer?.verdicts() ?? [];
  }

  /** Forgets the recitation. Mode and expected passage stay. */
  reset(): SessionEvent[] {
    this.controller.reset();
    this.resetDecoder();
    this.waitingLength = 0;
    this.recital = new Recital(this);
    return [];
  }

  /** "tracking" follows the reciter wherever they go; "correction" checks them and stops at mistakes. */
  setMode(mode: RecognitionMode): SessionEvent[] {
    const events = this.controller.state.phase === 'idle' ? [] : this.correct('close');
    this.controller.setMode(mode);
    this.configureEngines();
    return events;
  }

  async setStructural(options: StructuralOptions) {
    this.structural = rulesOf(options);
    this.recital.watchStructure();
  }

  setSlipHead(mode: SlipMode | null) {
    this.slipMode = mode;
    this.slipLive = true;
    this.configureEngines();
  }

  /** Sets the passage that is checked in correction mode. */
  setExpected(passage: Passage | null) {
    this.expected = passage && { ...passage };
    this.recital.engine.setExpected(this.expected);
  }

  /** Takes mono sound at 16 kHz, as much as there is. Drops it while a correction is open. */
  async feed(samples: Float32Array): Promise<SessionEvent[]> {
    const events: SessionEvent[] = [];
    this.recital.structure?.countSamples(samples.length);
    for (let at = 0; at < samples.length && !this.isHalted; ) {
      const part = samples.subarray(at, at + STEP - this.waitingLength);
      this.waiting.set(part, this.waitingLength);
      this.waitingLength += part.length;
      at += part.length;
      if (this.waitingLength < STEP) break;
      this.waitingLength = 0;
      events.push(...(await this.hear(this.fbank.acceptWaveform(this.waiting))));
    }
    return this.deliver(events);
  }

  /** Ends the recitation. The last event lists all that was recited. */
  async stop(): Promise<SessionEvent[]> {
    if (this.controller.state.phase !== 'idle') return [];
    const { recital } = this;
    recital.stopping = true;
    try {
      const rest = new Float32Array(this.waitingLength + Math.round(this.settings.tailSeconds * SAMPLE_RATE));
      rest.set(this.waiting.subarray(0, this.waitingLength));
      this.waitingLength = 0;
      const events = await this.hear(this.fbank.acceptWaveform(rest));
      events.push(...(await this.hear(this.fbank.inputFinished())));
      const last = this.decoder.flush();
      recital.structure?.log(last, 0, this.framesDecoded);
      if (last.length) events.push(...recital.consumeTokens(last));
      return this.deliver([...events, ...recital.finish()]);
    } finally {
      recital.stopping = false;
    }
  }

  flush() {
    return this.stop();
  }

  /** Answers a correction. An action that doesn't fit its phase changes nothing. */
  correct(action: CorrectionAction): SessionEvent[] {
    if (!this.controller.act(action)) return [];
    const goesOn = action === 'pass';
    if (!goesOn) {
      this.resetDecoder();
      this.waitingLength = 0;
    }
    return this.deliver(this.recital.correct(goesOn));
  }

  resetDecoder() {
    this.fbank.reset();
    this.decoder.reset();
    this.runner.reset();
    this.posteriors.clear();
    this.slips.frames.clear();
    this.slipLive = true;
  }

  configureEngine(engine: RecitationEngine) {
    const corrects = this.controller.mode === 'correction';
    engine.setPosteriors(corrects ? this.posteriors : null);
    engine.setCorrection(corrects);
    const slipMode = corrects && this.slipLive ? this.slipMode : null;
    engine.setSlips(slipMode && this.slips);
    const slipFlag = slipMode ? slipThreshold(this.slips.head, slipMode) : Infinity;
    this.controller.thresholds = { ...this.controller.thresholds, slipFlag };
  }

  private configureEngines() {
    const { engine, corrections } = this.recital;
    for (const one of [engine, corrections.practiceEngine]) if (one) this.configureEngine(one);
  }

  private watchSlips({ encoder, encoderFrames = 0 }: RunnerOutput) {
    if (!this.slipMode || !this.slipLive) return;
    if (encoder) return this.slips.frames.push(encoder, encoderFrames, this.framesDecoded);
    this.slipLive = false;
    this.slips.frames.clear();
    this.configureEngines();
  }

  private get isHalted() {
    const { phase } = this.controller.state;
    return phase === 'error' || phase === 'corrected';
  }

  private async hear(frames: Float32Array[]): Promise<SessionEvent[]> {
    if (!frames.length) return [];
    const output = await this.runner.accept(frames);
    if (!output.frames) return [];
    this.posteriors.push(output.logProbs, output.frames, this.framesDecoded);
    this.watchSlips(output);
    const tokens = this.decoder.consume(output.logProbs, output.frames, this.runner.io.vocabSize);
    this.recital.structure?.log(tokens, output.frames, this.framesDecoded);
    return this.recital.consumeTokens(tokens);
  }

  /** Sends all events of a step, even if a listener resets the session after the first. */
  private deliver(events: SessionEvent[]) {
    for (const event of events)
      if (event.type === 'correction' && event.state.phase === 'error' && event.state.issue)
        this.recital.structure?.note(event.state.issue);
    for (const event of events) this.onEvent?.(event);
    return events;
  }
}

/** Null unless a rule is named; `true` names none. */
const rulesOf = (options: StructuralOptions | boolean | null) =>
  typeof options === 'object' && (options?.ayahOrder || options?.similarVerse) ? options : null;

/** Drops empty options, so that they don't replace defaults. */
const withoutEmpty = <Options extends object>(options: Options) =>
  Object.fromEntries(Object.entries(options).filter(([, value]) => value != null)) as Options;
