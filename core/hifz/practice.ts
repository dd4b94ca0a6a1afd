import type { TimersPort } from '@/core/player/ports';
import { firstStopOfAyah, playsFirst, type Stop } from './course';

// Goes through a course, stop by stop: plays the ayah, then has the user recite it from memory until it went well
// often enough. Each recitation is marked by the app's listening or by the user; neither needs the other.

export type RepeatVerdict = 'clean' | 'slip' | 'stall';

export type PracticeState = {
  /** Index of the current stop. */
  at: number;
  /** Whether the audio plays first, or the user recites. */
  mode: 'listen' | 'recite';
  /** Clean repetitions at this stop. */
  clean: number;
  /** What went wrong a moment ago. */
  flash: Exclude<RepeatVerdict, 'clean'> | null;
  /** The ayahs that have reached their target. */
  learned: readonly number[];
  /** The number of the recitation that the app should listen to, or 0 for none. */
  take: number;
};

export type PracticePorts = {
  /** Plays the audio of a stop. */
  play(stop: Stop): void;
  stopAudio(): void;
  timers: TimersPort;
  vibrate(verdict: RepeatVerdict): void;
  onChange(state: PracticeState): void;
  /** Called after the last stop. */
  onDone(learned: readonly number[]): void;
};

const NEXT_MS = 450;
const FLASH_MS = 1300;

export class Practice {
  state: PracticeState;
  private timer: number | null = null;
  private takes = 0;
  private isOpen = false;

  constructor(
    private readonly course: readonly Stop[],
    at: number,
    private readonly ports: PracticePorts,
    /** Starts the recitation as soon as the audio ends. */
    private readonly recitesAfterListening = false,
  ) {
    const mode = playsFirst(course[at]) ? 'listen' : 'recite';
    this.state = { at, mode, clean: 0, flash: null, learned: [], take: 0 };
  }

  /** Begins, or goes on where `close` has stopped it: with the audio, unless the user was reciting. */
  open() {
    this.isOpen = true;
    if (this.isOver) this.goOn();
    else if (this.state.take === 0) this.begin();
  }

  /** Call this also when another screen covers the lesson: its audio would end the adhan there. */
  close() {
    this.isOpen = false;
    this.wait(null);
    this.ports.stopAudio();
  }

  /** Stops until the user goes on, as the adhan begins. */
  pause() {
    if (!this.isOpen || this.isOver) return;
    this.wait(null);
    this.notify({ mode: 'listen', flash: null, take: 0 });
    this.ports.stopAudio();
  }

  /** Stops the audio and starts the recitation. */
  recite() {
    this.wait(null);
    this.ports.stopAudio();
    this.notify({ mode: 'recite' });
    this.startTake();
  }

  /** Plays the stop again. If the user was reciting, the recitation goes on afterwards. */
  playAgain() {
    if (this.isOver) return;
    this.wait(null);
    this.notify({ flash: null, take: 0 });
    this.ports.play(this.stop);
  }

  /** Counts a clean repetition, as the user says. */
  markClean() {
    if (this.isOver || this.state.mode === 'listen') return;
    this.wait(null);
    this.ports.stopAudio();
    this.countClean();
  }

  /** Takes the result of the recitation that the app listened to. */
  onVerdict(verdict: RepeatVerdict) {
    if (this.state.take === 0) return;
    if (verdict === 'clean') return this.countClean();
    this.ports.vibrate(verdict);
    this.notify({ flash: verdict, take: 0 });
    this.wait(FLASH_MS, () => {
      this.notify({ flash: null });
      if (verdict === 'stall') return this.startTake();
      if (playsFirst(this.stop)) this.notify({ mode: 'listen' });
      this.ports.play(this.stop);
    });
  }

  /** Call this when the audio is silent. `atEnd` is false if it failed or was stopped. */
  onAudioEnded(atEnd = false) {
    if (!this.isOpen) return;
    if (this.recitesAfterListening && atEnd && this.state.mode === 'listen') this.recite();
    else if (this.state.mode === 'recite' && this.state.take === 0 && this.timer === null) this.startTake();
  }

  toAyah(index: number) {
    this.goTo(firstStopOfAyah(this.course, index));
  }

  /** Goes to the next ayah without counting this one as learned. */
  skip() {
    const { index } = this.stop;
    if (this.course.some((stop) => stop.index > index)) return this.toAyah(index + 1);
    this.close();
    this.ports.onDone(this.state.learned);
  }

  private get stop() {
    return this.course[this.state.at];
  }

  private get isOver() {
    return this.state.clean >= this.stop.target;
  }

  private countClean() {
    this.ports.vibrate('clean');
    this.notify({ clean: this.state.clean + 1, flash: null, take: 0 });
    if (!this.isOver) return this.startTake();
    const { kind, from } = this.stop;
    if (kind === 'ayah') this.notify({ learned: [...new Set([...this.state.learned, from])] });
    this.wait(NEXT_MS, () => this.goOn());
  }

  private goOn() {
    if (this.state.at + 1 < this.course.length) this.goTo(this.state.at + 1);
    else this.ports.onDone(this.state.learned);
  }

  private goTo(at: number) {
    this.wait(null);
    this.ports.stopAudio();
    this.notify({ at, clean: 0, take: 0 });
    this.begin();
  }

  private begin() {
    const listens = playsFirst(this.stop);
    this.notify({ mode: listens ? 'listen' : 'recite', flash: null });
    if (listens) this.ports.play(this.stop);
    else this.startTake();
  }

  private startTake() {
    this.takes += 1;
    this.notify({ take: this.takes });
  }

  private wait(ms: number | null, then = () => {}) {
    if (this.timer !== null) this.ports.timers.clear(this.timer);
    this.timer =
      ms === null
        ? null
        : this.ports.timers.set(() => {
            this.timer = null;
            then();
          }, ms);
  }

  private notify(change: Partial<PracticeState>) {
    this.state = { ...this.state, ...change };
    this.ports.onChange(this.state);
  }
}
