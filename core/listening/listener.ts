import { log } from '@/core/document/log';
import type { AyahPlace, Passage, WordPlace } from '@/recognition/quran/places';
import type { SessionEvent } from '@/recognition/session/events';
import type { ZipformerSession } from '@/recognition/session/session';
import type { MicrophonePort } from './listener-runner';
import { fromSoruneMessage, type RecitationMessage } from './messages';
import { DEFAULT_POLICY, type PolicyOptions, PromptPolicy, type RecitationPrompt } from './prompt-policy';
import { Resampler, SAMPLE_RATE } from './resampler';
import { type TwinEvent, TwinTracker } from './twin-tracker';
import type { TwinIndex } from './twins';
import type { WordBook } from './word-book';

/** What it listens with. Loading it takes seconds. */
export type LoadedRecogniser = {
  session: Pick<
    ZipformerSession,
    'feed' | 'stop' | 'reset' | 'setMode' | 'setExpected' | 'correct' | 'recited'
  >;
  book: WordBook;
  twins: TwinIndex;
  /** Ears that bring a microphone of their own tell how long their model takes for a step. */
  openMicrophone?: MicrophonePort['open'];
  modelMs?(): number;
};

type ListenerPort = {
  open(hear: (event: SessionEvent) => void): Promise<LoadedRecogniser>;
  now(): number;
  notify(state: ListenerState): void;
};

/** Takes all that a recording keeps of a recitation. */
export type Recorder = {
  tap(samples: Float32Array): void;
  sink(row: { t: number; kind: 'event' | 'prompt'; data: object }): void;
};

export type ListenerState = {
  phase: 'idle' | 'loading' | 'listening' | 'paused' | 'stopping' | 'stopped' | 'error';
  /** What failed, in the phase "error"; the log tells more. "gone": the microphone, after it had been heard. */
  error?: 'load' | 'microphone' | 'gone' | 'feed';
  /** The last that the recogniser said of the place. */
  engine: 'searching' | 'located' | 'relocated' | 'lost' | 'twin' | 'idle(silent)' | 'idle(lost)';
  /** 0 until a place is found. Words count from 0, as the recogniser cuts the ayah. */
  surah: number;
  ayah: number;
  wordIndex: number;
  totalWords: number;
  ayahWords: readonly string[];
  prompt: RecitationPrompt | null;
  quietFor: number;
  stalled: boolean;
  ladderStep: number;
  /** The last ayahs that were recited, the oldest first. */
  matched: readonly (AyahPlace & { confidence: number })[];
  /** All of them, as it looks now: what was taken for one may turn out to be another that sounds alike. */
  recited: readonly AyahPlace[];
  /** The last slide into a passage that begins alike. */
  twin: { t: number; from: WordPlace; to: WordPlace } | null;
  /** Time spent listening, without pauses. */
  elapsedSeconds: number;
  /** All sounds that were heard. */
  transcript: string;
  /** The sounds of each word of the expected passage's last ayah. */
  lastSounds: readonly string[];
  /** Those of the ayahs around it, which may be taken for it. */
  besideSounds: readonly string[];

  // How well the phone keeps up.
  audioSeconds: number;
  lockSeconds: number | null;
  chunks: number;
  feedMsAvg: number;
  feedMsMax: number;
  rtf: number;
  backlogSeconds: number;
  lost: number;
  relocated: number;
  twinWatches: number;
  twinJumps: number;
  loadMs: number;
  /** Null where the model runs in the app. */
  modelMs: number | null;
};

export const INITIAL_LISTENER_STATE: ListenerState = {
  phase: 'idle',
  engine: 'searching',
  surah: 0,
  ayah: 0,
  wordIndex: 0,
  totalWords: 0,
  ayahWords: [],
  prompt: null,
  quietFor: 0,
  stalled: false,
  ladderStep: 0,
  matched: [],
  recited: [],
  twin: null,
  elapsedSeconds: 0,
  transcript: '',
  lastSounds: [],
  besideSounds: [],
  audioSeconds: 0,
  lockSeconds: null,
  chunks: 0,
  feedMsAvg: 0,
  feedMsMax: 0,
  rtf: 0,
  backlogSeconds: 0,
  lost: 0,
  relocated: 0,
  twinWatches: 0,
  twinJumps: 0,
  loadMs: 0,
  modelMs: null,
};

/** One step of the recogniser. */
export const CHUNK_SAMPLES = 7680;
const TICK_MS = 300;
/** Sound that is later than this is still on its way: nobody knows yet whether the reciter is silent. */
const LATE_MS = 1000;
/** A microphone that gives no sound for so many ticks is gone. Unlike time, they don't pass while the phone is stuck. */
const GONE_TICKS = 15;
const MATCHED_MAX = 30;
const TAIL_RECORDED = 60;
const BESIDE = [-3, -2, -1, 1, 2, 3];

type Patch = Partial<ListenerState>;

/** Follows a recitation: sound in, and after each step a new state with the place, the prompts and the figures. */
export class Listener {
  state = INITIAL_LISTENER_STATE;
  private recogniser: LoadedRecogniser | null = null;
  private loading: Promise<void> | null = null;
  private tracker: TwinTracker | null = null;
  private recorder: Recorder | null = null;
  private passage: Passage | null = null;
  private readonly policy = new PromptPolicy(DEFAULT_POLICY, (surah, ayah) => {
    return this.recogniser?.book.words(surah, ayah)?.length ?? null;
  });

  private resampler = new Resampler();
  private pending: Float32Array[] = [];
  private draining: Promise<void> | null = null;
  private ticker: ReturnType<typeof setInterval> | undefined;
  private startedAt = 0;
  private firstAudioAt = 0;
  /** The last sound since the microphone was opened. */
  private lastSoundAt = 0;
  private ticksWithoutSound = 0;
  private pausedAt = 0;
  private feedMs = 0;
  /** How much of the heard sounds the twins have seen. */
  private transcriptLength = 0;
  /** What was recited before the session began anew. */
  private recitedBefore: readonly AyahPlace[] = [];

  constructor(private readonly port: ListenerPort) {}

  setRecorder(recorder: Recorder | null) {
    this.recorder = recorder;
  }

  configurePolicy(options: Partial<PolicyOptions>) {
    this.policy.configure(options);
  }

  /** What is expected from now on, which also has slips flagged; null follows the reciter anywhere. */
  setPassage(passage: Passage | null) {
    this.passage = passage;
    this.policy.expecting = passage !== null;
    this.recogniser?.session.setMode(passage ? 'correction' : 'tracking');
    this.recogniser?.session.setExpected(passage);
    const { surah = 0, ayah = 0, ayahEnd = ayah } = passage ?? {};
    const sounds = (at: number) => this.recogniser?.book.words(surah, at)?.map(({ ph }) => ph) ?? [];
    const beside = BESIDE.map((by) => sounds(ayahEnd + by).join('')).filter(Boolean);
    this.state = { ...this.state, lastSounds: sounds(ayahEnd), besideSounds: beside };
  }

  get openMicrophone() {
    return this.recogniser?.openMicrophone;
  }

  /** Rejects when it can't be had; the next call tries again. */
  load(): Promise<void> {
    if (this.recogniser) return Promise.resolve();
    this.loading ??= this.open().finally(() => {
      this.loading = null;
    });
    return this.loading;
  }

  /** Lets go of the model. */
  unload() {
    this.recogniser = null;
    this.tracker = null;
    this.set({ ...INITIAL_LISTENER_STATE, error: undefined });
  }

  begin() {
    this.startedAt = this.port.now();
    this.firstAudioAt = 0;
    this.pending = [];
    this.resampler = new Resampler();
    this.feedMs = 0;
    this.transcriptLength = 0;
    this.recitedBefore = [];
    this.policy.reset();
    this.tracker?.reset();
    this.recogniser?.session.reset();
    this.state = { ...INITIAL_LISTENER_STATE, loadMs: this.state.loadMs };
    this.setPassage(this.passage);
    this.set({ phase: 'listening' });
    this.startTicking();
  }

  /** Mono sound, -1 to 1. */
  push(samples: Float32Array, rate: number) {
    if (this.state.phase !== 'listening') return;
    this.firstAudioAt ||= this.port.now();
    this.lastSoundAt = this.port.now();
    this.ticksWithoutSound = 0;
    const heard = this.resampler.take(samples, rate);
    this.recorder?.tap(heard);
    this.pending.push(heard);
    this.draining ??= this.drain().finally(() => {
      this.draining = null;
    });
  }

  pause() {
    if (this.state.phase !== 'listening') return;
    clearInterval(this.ticker);
    this.pausedAt = this.port.now();
    this.set({ phase: 'paused', stalled: false, prompt: null });
  }

  resume() {
    if (this.state.phase !== 'paused') return;
    const pause = this.port.now() - this.pausedAt;
    this.startedAt += pause;
    if (this.firstAudioAt) this.firstAudioAt += pause;
    this.set({ phase: 'listening' });
    this.startTicking();
  }

  async stop() {
    clearInterval(this.ticker);
    if (this.state.phase !== 'listening' && this.state.phase !== 'paused') return;
    this.set({ phase: 'stopping' });
    await this.draining;
    await this.feedRest().catch((error) => log('listener-stop-error', error));
    const { chunks, rtf, feedMsAvg, feedMsMax, lockSeconds, lost, relocated, twinJumps } = this.state;
    log('listener-stopped', {
      chunks,
      rtf: round(rtf, 3),
      feedMsAvg: round(feedMsAvg),
      feedMsMax: round(feedMsMax),
      lockSeconds,
      lost,
      relocated,
      twinJumps,
    });
    this.set({ phase: 'stopped', stalled: false, prompt: null, recited: this.recited });
  }

  fail(what: ListenerState['error'], why: unknown) {
    log(`listener-${what}-error`, why);
    clearInterval(this.ticker);
    this.set({ phase: 'error', error: what });
  }

  private set(patch: Patch) {
    this.state = { ...this.state, ...patch };
    this.port.notify(this.state);
  }

  private get recited(): ListenerState['recited'] {
    return [...this.recitedBefore, ...(this.recogniser?.session.recited ?? [])];
  }

  private seconds = () => (this.startedAt ? (this.port.now() - this.startedAt) / 1000 : 0);

  private async open() {
    const from = this.port.now();
    this.set({ phase: 'loading', error: undefined });
    try {
      const recogniser = await this.port.open(this.handle);
      this.recogniser = recogniser;
      this.tracker = new TwinTracker(recogniser.book, recogniser.twins);
      const loadMs = this.port.now() - from;
      log('listener-loaded', { loadMs });
      this.set({ phase: 'idle', loadMs });
    } catch (error) {
      this.fail('load', error);
      throw error;
    }
  }

  private startTicking() {
    clearInterval(this.ticker);
    this.lastSoundAt = 0;
    this.ticksWithoutSound = 0;
    this.ticker = setInterval(() => this.tick(), TICK_MS);
  }

  private tick() {
    if (this.lastSoundAt > 0) this.ticksWithoutSound++;
    if (this.ticksWithoutSound > GONE_TICKS) return this.fail('gone', 'the microphone gives no sound');
    const t = this.seconds();
    const isLate = this.port.now() - this.lastSoundAt > LATE_MS || lengthOf(this.pending) >= CHUNK_SAMPLES;
    this.set(this.applyPrompts({ elapsedSeconds: t }, isLate ? [] : this.policy.tick(t)));
  }

  /** What was said before the end still counts, however far the model is behind. */
  private async feedRest() {
    const { recogniser, pending } = this;
    for (const sound of pending.splice(0)) await recogniser?.session.feed(sound);
    await recogniser?.session.stop();
  }

  private async drain() {
    const { recogniser } = this;
    while (recogniser && this.state.phase === 'listening') {
      const chunk = takeChunk(this.pending);
      if (!chunk) return;
      const from = this.port.now();
      try {
        await recogniser.session.feed(chunk);
      } catch (error) {
        this.fail('feed', error);
        return;
      }
      this.updateFigures(this.port.now() - from);
    }
  }

  private updateFigures(ms: number) {
    this.feedMs += ms;
    const chunks = this.state.chunks + 1;
    const audioSeconds = (chunks * CHUNK_SAMPLES) / SAMPLE_RATE;
    this.set({
      recited: this.recited,
      chunks,
      audioSeconds,
      elapsedSeconds: this.seconds(),
      feedMsAvg: this.feedMs / chunks,
      feedMsMax: Math.max(this.state.feedMsMax, ms),
      rtf: this.feedMs / 1000 / audioSeconds,
      backlogSeconds: lengthOf(this.pending) / SAMPLE_RATE,
      modelMs: this.recogniser?.modelMs?.() ?? null,
    });
  }

  private handle = (event: SessionEvent) => {
    const t = this.seconds();
    const message = fromSoruneMessage(event, t);
    if (!message) return;
    this.recorder?.sink({ t, kind: 'event', data: recorded(message) });
    // After the other events of this step and before the next one: until then the session drops what it hears.
    if (message.type === 'flag' && this.passage)
      queueMicrotask(() => this.recogniser?.session.correct('pass'));
    const patch = this.patchFor(message);
    this.set(this.applyPrompts(patch, this.policy.event(message)));
  };

  private patchFor(message: RecitationMessage): Patch {
    const { t } = message;
    const { state, tracker } = this;
    switch (message.type) {
      case 'located':
        if (!this.isAccepted(message, message)) return {};
        return this.placeFound(t, message, {
          engine: 'located',
          lockSeconds:
            state.lockSeconds ?? (this.firstAudioAt && (this.port.now() - this.firstAudioAt) / 1000),
        });
      case 'relocated':
        if (!this.isAccepted(message, message.to)) return {};
        return this.placeFound(t, message.to, { engine: 'relocated', relocated: state.relocated + 1 });
      case 'lost':
        log('listener-lost');
        return { engine: 'lost', lost: state.lost + 1 };
      case 'idle':
        return { engine: `idle(${message.reason})` };
      case 'cursor':
        if (tracker?.accepts(t, message.surah) === false) return {};
        return this.twinEvents(
          { ...this.placePatch(message), totalWords: message.total },
          tracker?.cursor(t, message),
        );
      case 'verse': {
        const { surah, ayah, confidence } = message;
        log('listener-verse', { surah, ayah, confidence });
        const matched = [...state.matched.slice(1 - MATCHED_MAX), { surah, ayah, confidence }];
        return { matched, ...(state.surah === 0 && this.placePatch({ surah, ayah, word: 0 })) };
      }
      case 'phonemes': {
        const { text } = message;
        // A shorter text is a new one.
        const fresh = text.slice(text.length < this.transcriptLength ? 0 : this.transcriptLength);
        this.transcriptLength = text.length;
        return this.twinEvents({ transcript: text }, tracker?.phonemes(t, fresh));
      }
      case 'flag':
        return {};
    }
  }

  private isAccepted({ type, t }: RecitationMessage, { surah, ayah, word }: WordPlace): boolean {
    const accepted = this.tracker?.accepts(t, surah) !== false;
    log(`listener-${type}${accepted ? '' : '-held'}`, { surah, ayah, word });
    return accepted;
  }

  private placeFound(t: number, place: WordPlace, patch: Patch): Patch {
    this.tracker?.settle(t);
    return this.twinEvents({ ...patch, ...this.placePatch(place) }, this.tracker?.cursor(t, place));
  }

  private placePatch({ surah, ayah, word }: WordPlace): Patch {
    if (surah === this.state.surah && ayah === this.state.ayah) return { wordIndex: word };
    const words = this.recogniser?.book.words(surah, ayah);
    const known = {
      ayahWords: words?.map(({ text }) => text) ?? [],
      ...(words && { totalWords: words.length }),
    };
    return { surah, ayah, wordIndex: word, ...known };
  }

  private twinEvents(patch: Patch, events: readonly TwinEvent[] = []): Patch {
    let next = patch;
    for (const event of events) {
      log(`listener-${event.type}`, event);
      if (event.type === 'twin-watch') next = { ...next, twinWatches: this.state.twinWatches + 1 };
      if (event.type === 'twin-jump' && !this.wasRecited(event.to)) next = this.twinJumped(next, event);
    }
    return next;
  }

  /** Going back to what was recited before is no slide, however much it sounds like what comes next. */
  private wasRecited({ surah, ayah }: WordPlace) {
    return this.passage !== null && this.recited.some((each) => each.surah === surah && each.ayah === ayah);
  }

  private twinJumped(patch: Patch, { t, from, to }: Extract<TwinEvent, { type: 'twin-jump' }>): Patch {
    const twinJumps = this.state.twinJumps + 1;
    const next: Patch = {
      ...patch,
      engine: 'twin',
      twinJumps,
      twin: { t, from, to },
      ...this.placePatch(to),
    };
    // It would go on looking where the reciter no longer is.
    this.transcriptLength = 0;
    this.recitedBefore = this.recited;
    this.recogniser?.session.reset();
    return this.applyPrompts(next, this.policy.event({ type: 'relocated', t, from, to }));
  }

  private applyPrompts(patch: Patch, prompts: readonly RecitationPrompt[]): Patch {
    for (const prompt of prompts) this.recorder?.sink({ t: prompt.t, kind: 'prompt', data: prompt });
    const last = prompts.at(-1);
    if (last) log('listener-prompt', last);
    const { quietFor, stalled, ladderStep } = this.policy.state;
    const shown = last ?? patch.prompt ?? this.state.prompt;
    const over = shown?.kind === 'stall' && !stalled;
    return { ...patch, quietFor, stalled, ladderStep, prompt: over ? null : shown };
  }
}

const recorded = (message: RecitationMessage): object =>
  message.type === 'phonemes'
    ? { type: 'phonemes', len: message.text.length, tail: message.text.slice(-TAIL_RECORDED) }
    : message;

const round = (value: number, digits = 0) => Number(value.toFixed(digits));

const lengthOf = (buffers: readonly Float32Array[]) => buffers.reduce((all, { length }) => all + length, 0);

/** The next step's sound, taken off the front; null while there isn't enough. */
function takeChunk(buffers: Float32Array[]): Float32Array | null {
  if (lengthOf(buffers) < CHUNK_SAMPLES) return null;
  const chunk = new Float32Array(CHUNK_SAMPLES);
  for (let at = 0; at < CHUNK_SAMPLES; ) {
    const part = buffers[0].subarray(0, CHUNK_SAMPLES - at);
    chunk.set(part, at);
    at += part.length;
    if (part.length === buffers[0].length) buffers.shift();
    else buffers[0] = buffers[0].subarray(part.length);
  }
  return chunk;
}
