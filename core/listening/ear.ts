import type { Passage } from '@/recognition/quran/places';
import type { Listener, Recorder } from './listener';
import type { PolicyOptions } from './prompt-policy';

export type MicrophonePort = {
  /** Asks the user where that is needed. */
  ask(): Promise<boolean>;
  /** Begins to hear; the answer ends it, at once and for good. */
  open(hear: (samples: Float32Array, rate: number) => void): Promise<() => void>;
};

export type Wanted = {
  /** Null follows the reciter anywhere. */
  passage: Passage | null;
  policy: Partial<PolicyOptions>;
  recorder?: Recorder | null;
};

/** "left": something else was wanted before it could begin. */
export type Began = 'listening' | 'denied' | 'failed' | 'left';

/**
 * The one microphone and the one listener of the app. Beginning takes seconds, and whatever is wanted meanwhile wins:
 * after each wait it looks whether it is still asked for, so that no microphone stays on behind a screen that is gone.
 */
export class Ear {
  private turn = 0;
  private closeMicrophone: (() => void) | null = null;
  private stopping: Promise<void> = Promise.resolve();

  constructor(
    private readonly listener: Listener,
    private readonly microphone: MicrophonePort,
    /** Silences the app's own recitation. */
    private readonly hush: () => void,
  ) {}

  async start({ passage, policy, recorder = null }: Wanted): Promise<Began> {
    void this.stop();
    const turn = this.turn;
    const left = () => turn !== this.turn;
    const { listener } = this;

    const allowed = await this.microphone.ask().catch(() => false);
    if (left()) return 'left';
    if (!allowed) return 'denied';
    this.hush();
    try {
      await Promise.all([listener.load(), this.stopping]);
    } catch {
      return left() ? 'left' : 'failed'; // the listener tells why
    }
    if (left()) return 'left';
    listener.configurePolicy(policy);
    listener.setPassage(passage);
    listener.setRecorder(recorder);
    listener.begin();
    return this.listen(turn);
  }

  /** Silent at once; the promise waits for the last that was heard. */
  stop(): Promise<void> {
    this.turn++;
    this.close();
    this.stopping = Promise.all([this.stopping, this.listener.stop()]).then(() => {});
    return this.stopping;
  }

  pause() {
    if (this.listener.state.phase !== 'listening') return;
    this.turn++;
    this.listener.pause();
    this.close();
  }

  async resume() {
    if (this.listener.state.phase !== 'paused') return;
    this.listener.resume();
    await this.listen(++this.turn);
  }

  private async listen(turn: number): Promise<Began> {
    try {
      const open = this.listener.openMicrophone ?? this.microphone.open;
      const close = await open((samples, rate) => {
        if (turn !== this.turn) return;
        if (this.listener.state.phase === 'error') this.close();
        else this.listener.push(samples, rate);
      });
      if (turn !== this.turn) {
        close();
        return 'left';
      }
      this.closeMicrophone = close;
      return 'listening';
    } catch (error) {
      if (turn !== this.turn) return 'left';
      this.listener.fail('microphone', error);
      return 'failed';
    }
  }

  private close() {
    this.closeMicrophone?.();
    this.closeMicrophone = null;
  }
}
