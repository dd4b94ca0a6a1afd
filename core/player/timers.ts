import type { TimersPort } from './ports';

/** A timer for one callback at a time: setting it again replaces the one before. */
export class SingleTimer {
  private timer: number | null = null;

  constructor(private readonly timers: TimersPort) {}

  get isSet() {
    return this.timer !== null;
  }

  set(run: () => void, ms: number) {
    this.clear();
    this.timer = this.timers.set(() => {
      this.timer = null;
      run();
    }, ms);
  }

  clear() {
    if (this.timer !== null) this.timers.clear(this.timer);
    this.timer = null;
  }
}

const TICK_MS = 250;
const SOONEST_MS = 10;

/** Calls `onTick` a few times a second while a sound plays, and in time for what is due in it. */
export class PlaybackTicker {
  private readonly timer: SingleTimer;
  private isOn = false;
  private dueMs = Number.POSITIVE_INFINITY;

  constructor(
    timers: TimersPort,
    private readonly onTick: () => void,
    /** The playback speed. */
    private readonly rate: () => number,
  ) {
    this.timer = new SingleTimer(timers);
  }

  start() {
    this.dueMs = 0;
    this.isOn = true;
    this.schedule();
  }

  stop() {
    this.isOn = false;
    this.timer.clear();
  }

  /** Ticks at once, such as after a jump. Does nothing while stopped. */
  refresh() {
    if (this.isOn) this.start();
  }

  /** Makes the next tick come after at most so many milliseconds of the sound. */
  tickWithin(ms: number) {
    if (ms > 0) this.dueMs = Math.min(this.dueMs, ms);
  }

  private schedule() {
    const ms = Math.min(this.dueMs / (this.rate() || 1), TICK_MS);
    this.timer.set(
      () => {
        this.dueMs = Number.POSITIVE_INFINITY;
        this.onTick();
        if (this.isOn && !this.timer.isSet) this.schedule();
      },
      Math.max(ms, SOONEST_MS),
    );
  }
}
