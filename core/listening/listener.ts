import { log } from '@/core/document/log';
import type { AyahPlace, Passage, WordPlace } from '@/recognition/quran/places';
import type { SessionEvent } from '@/recognition/session/events';
import type { ZipformerSession } from '@/recognition/session/session';
import type { MicrophonePort } from './listener-runner';
import { INITIAL_LISTENER_STATE, type ListenerState } from './listener-state';
import { fromSoruneMessage, type RecitationMessage } from './messages';
import { DEFAULT_POLICY, type PolicyOptions, PromptPolicy, type RecitationPrompt } from './prompt-policy';
import { ReciterFollower, type TwinJump } from './reciter-follower';
import { SAMPLE_RATE } from './resampler';
import { CHUNK_SAMPLES, SoundQueue } from './sound-queue';
import type { TwinIndex } from './twins';
import type { WordBook } from './word-book';

/** The recogniser with its data. Loading it takes seconds. */
export type LoadedRecogniser = {
  session: Pick<
    ZipformerSession,
    'feed' | 'stop' | 'reset' | 'setMode' | 'setExpected' | 'correct' | 'recited'
  >;
  book: WordBook;
  twins: TwinIndex;
  /** Set if the recogniser has its own microphone. */
  openMicrophone?: MicrophonePort['open'];
  /** How long the model takes for a step, if it runs outside the app's script. */
  modelMs?(): number;
};

type ListenerPort = {
  open(hear: (event: SessionEvent) => void): Promise<LoadedRecogniser>;
  now(): number;
  notify(state: ListenerState): void;
};

/** Receives the sound, events and prompts for a recording of the recitation. */
export type Recorder = {
  tap(samples: Float32Array): void;
  sink(row: { t: number; kind: 'event' | 'prompt'; data: object }): void;
};

const TICK_MS = 300;
/** If the last sound is older than this, more is on its way, and the reciter may not be silent. */
const LATE_MS = 1000;
/** Ticks without sound after which the microphone counts as gone. Unlike time, ticks stop while the phone is stuck. */
const GONE_TICKS = 15;
const TAIL_RECORDED = 60;
const BESIDE = [-3, -2, -1, 1, 2, 3];

type Patch = Partial<ListenerState>;

/** Listens to a recitation. After each step of sound it notifies a new state: the place, the prompts and the figures. */
export class Listener {
  state = INITIAL_LISTENER_STATE;
  /** Called when listening fails. */
  onFail = () => {};
  private recogniser: LoadedRecogniser | null = null;
  private loading: Promise<void> | null = null;
  private place: ReciterFollower | null = null;
  private recorder: Recorder | null = null;
  private passage: Passage | null = null;
  private readonly policy = new PromptPolicy(DEFAULT_POLICY, (surah, ayah) => {
    return this.recogniser?.book.words(surah, ayah)?.length ?? null;
  });

  private sound = new SoundQueue();
  private draining: Promise<void> | null = null;
  private ticker: ReturnType<typeof setInterval> | undefined;
  private startedAt = 0;
  private firstAudioAt = 0;
  /** When the last sound came, or the microphone opened; 0 before that. */
  private lastSoundAt = 0;
  private ticksWithoutSound = 0;
  private pausedAt = 0;
  private feedMs = 0;
  /** The ayahs recited before the session was reset by a slide. */
  private recitedBefore: readonly AyahPlace[] = [];

  constructor(private readonly port: ListenerPort) {}

  setRecorder(recorder: Recorder | null) {
    this.recorder = recorder;
  }

  configurePolicy(options: Partial<PolicyOptions>) {
    this.policy.configure(options);
  }

  /** Checks the recitation of a passage from now on; null follows the reciter anywhere, without checking. */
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

  /** Loads the recogniser. Rejects if that fails; the next call tries again. */
  load(): Promise<void> {
    if (this.recogniser) return Promise.resolve();
    this.loading ??= this.open().finally(() => {
      this.loading = null;
    });
    return this.loading;
  }

  /** Frees the model's memory. */
  unload() {
    this.recogniser = null;
    this.place = null;
    this.set({ ...INITIAL_LISTENER_STATE, error: undefined });
  }

  begin() {
    this.startedAt = this.port.now();
    this.firstAudioAt = 0;
    this.sound = new SoundQueue();
    this.feedMs = 0;
    this.recitedBefore = [];
    this.policy.reset();
    this.place?.reset();
    this.recogniser?.session.reset();
    this.state = { ...INITIAL_LISTENER_STATE, loadMs: this.state.loadMs };
    this.setPassage(this.passage);
    this.set({ phase: 'listening' });
    this.startTicking();
  }

  /** Call this once the microphone is open: from then on it has to give sound. */
  microphoneOpened() {
    this.lastSoundAt ||= this.port.now();
  }

  /** Mono sound, -1 to 1. */
  push(samples: Float32Array, rate: number) {
    if (this.state.phase !== 'listening') return;
    this.firstAudioAt ||= this.port.now();
    this.lastSoundAt = this.port.now();
    this.ticksWithoutSound = 0;
    const resampled = this.sound.add(samples, rate);
    this.recorder?.tap(resampled);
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
    this.onFail();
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
      this.place = new ReciterFollower(recogniser.book, recogniser.twins);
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
    const isLate = this.port.now() - this.lastSoundAt > LATE_MS || this.sound.hasChunk;
    this.set(this.applyPrompts({ elapsedSeconds: t }, isLate ? [] : this.policy.tick(t)));
  }

  /** Feeds the sound from before the end, however far the model is behind. */
  private async feedRest() {
    const session = this.recogniser?.session;
    for (const samples of this.sound.takeAll()) await session?.feed(samples);
    await session?.stop();
  }

  private async drain() {
    const { recogniser } = this;
    while (recogniser && this.state.phase === 'listening') {
      const chunk = this.sound.takeChunk();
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
      backlogSeconds: this.sound.seconds,
      modelMs: this.recogniser?.modelMs?.() ?? null,
    });
  }

  private handle = (event: SessionEvent) => {
    const t = this.seconds();
    const message = fromSoruneMessage(event, t);
    if (!message) return;
    this.recorder?.sink({ t, kind: 'event', data: recorded(message) });
    // Runs after this step's other events and before the next step: until then the session drops all sound.
    if (message.type === 'flag' && this.passage)
      queueMicrotask(() => this.recogniser?.session.correct('pass'));
    const soundSeconds = this.firstAudioAt && (this.port.now() - this.firstAudioAt) / 1000;
    const { patch = {}, jump } = this.place?.follow(message, this.state, soundSeconds) ?? {};
    const next = jump && !this.wasRecited(jump.to) ? this.followJump(patch, jump) : patch;
    this.set(this.applyPrompts(next, this.policy.event(message)));
  };

  /** Going back to an ayah that was recited before is no slide, however much it sounds like one. */
  private wasRecited({ surah, ayah }: WordPlace) {
    return this.passage !== null && this.recited.some((each) => each.surah === surah && each.ayah === ayah);
  }

  /** Resets the session, which would go on searching where the reciter no longer is. */
  private followJump(patch: Patch, { t, from, to }: TwinJump): Patch {
    const next: Patch = {
      ...patch,
      engine: 'twin',
      twinJumps: this.state.twinJumps + 1,
      twin: { t, from, to },
      ...this.place?.patchFor(to, this.state),
    };
    this.place?.restartTranscript();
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
