import type { Passage } from '@/recognition/quran/places';
import type { Listener, Recorder } from './listener';
import type { PolicyOptions } from './prompt-policy';

export type MicrophonePort = {
  /** Asks the user where that is needed. */
  ask(): Promise<boolean>;
  /** Starts the microphone. Resolves to a function that stops it. */
  open(hear: (samples: Float32Array, rate: number) => void): Promise<() => void>;
};

export type ListenRequest = {
  /** Null follows the reciter anywhere. */
  passage: Passage | null;
  policy: Partial<PolicyOptions>;
  recorder?: Recorder | null;
};

/** "left": `start` or `stop` was called again before it could begin. */
export type StartResult = 'listening' | 'denied' | 'failed' | 'left';

/**
 * Runs the app's one listener with its one microphone. Starting takes seconds, and a later call wins: after each wait
 * `start` checks whether it is still wanted, so that no microphone stays on behind a screen that is closed.
 */
export class ListenerRunner {
  private attempt = 0;
  private closeMicrophone: (() => void) | null = null;
  private isAppShown = true;
  /** Whether listening goes on by itself when the user returns to the app. */
  private goesOnLater = false;
  private stopping: Promise<void> = Promise.resolve();

  constructor(
    private readonly listener: Listener,
    private readonly microphone: MicrophonePort,
    /** Stops the app's own recitation. */
    private readonly silenceApp: () => void,
  ) {
    listener.onFail = () => this.close();
  }

  async start({ passage, policy, recorder = null }: ListenRequest): Promise<StartResult> {
    void this.stop();
    const attempt = this.attempt;
    const isOutdated = () => attempt !== this.attempt;
    const { listener } = this;

    const allowed = await this.microphone.ask().catch(() => false);
    if (isOutdated()) return 'left';
    if (!allowed) return 'denied';
    this.silenceApp();
    try {
      await Promise.all([listener.load(), this.stopping]);
    } catch {
      return isOutdated() ? 'left' : 'failed'; // the listener's state says why
    }
    if (isOutdated()) return 'left';
    listener.configurePolicy(policy);
    listener.setPassage(passage);
    listener.setRecorder(recorder);
    listener.begin();
    return this.listen(attempt);
  }

  /** Stops the microphone at once. Resolves when the sound so far has been handled. */
  stop(): Promise<void> {
    this.attempt++;
    this.goesOnLater = false;
    this.close();
    this.stopping = Promise.all([this.stopping, this.listener.stop()]).then(() => {});
    return this.stopping;
  }

  /** Also while the app is left: listening then doesn't go on when the user returns. */
  pause() {
    this.goesOnLater = false;
    if (this.listener.state.phase !== 'listening') return;
    this.attempt++;
    this.listener.pause();
    this.close();
  }

  async resume() {
    if (this.listener.state.phase !== 'paused') return;
    this.goesOnLater = false;
    this.listener.resume();
    await this.listen(++this.attempt);
  }

  /** Call this when the user leaves the app or returns to it. The microphone is off in between. */
  setAppShown(shown: boolean) {
    this.isAppShown = shown;
    if (shown && this.goesOnLater) void this.resume();
    if (!shown && this.closeMicrophone) this.pauseUntilReturn();
  }

  private pauseUntilReturn() {
    this.pause();
    this.goesOnLater = true;
  }

  private async listen(attempt: number): Promise<StartResult> {
    if (!this.isAppShown) {
      this.pauseUntilReturn();
      return 'listening';
    }
    try {
      const open = this.listener.openMicrophone ?? this.microphone.open;
      const close = await open((samples, rate) => {
        if (attempt === this.attempt) this.listener.push(samples, rate);
      });
      if (attempt !== this.attempt) {
        close();
        return 'left';
      }
      this.closeMicrophone = close;
      this.listener.microphoneOpened();
      if (!this.isAppShown) this.pauseUntilReturn();
      return 'listening';
    } catch (error) {
      if (attempt !== this.attempt) return 'left';
      this.listener.fail('microphone', error);
      return 'failed';
    }
  }

  private close() {
    this.closeMicrophone?.();
    this.closeMicrophone = null;
  }
}
