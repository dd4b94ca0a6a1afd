import type { TimersPort } from '@/core/player/ports';

/** One timer: setting it anew takes the place of what it waited for. */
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

/** Looks at a sound now and then, and in time for whatever is due in it. */
export class PlaybackTicker {
  private readonly alarm: SingleTimer;
  private on = false;
  private due = Number.POSITIVE_INFINITY;

  constructor(
    timers: TimersPort,
    private readonly look: () => void,
    /** How fast the sound goes by. */
    private readonly rate: () => number,
  ) {
    this.alarm = new SingleTimer(timers);
  }

  start() {
    this.due = 0;
    this.on = true;
    this.wait();
  }

  stop() {
    this.on = false;
    this.alarm.clear();
  }

  /** After a jump: looks at once, if it looks at all. */
  refresh() {
    if (this.on) this.start();
  }

  /** Something is due after so many milliseconds of the sound. */
  tickWithin(ms: number) {
    if (ms > 0) this.due = Math.min(this.due, ms);
  }

  private wait() {
    const ms = Math.min(this.due / (this.rate() || 1), TICK_MS);
    this.alarm.set(
      () => {
        this.due = Number.POSITIVE_INFINITY;
        this.look();
        if (this.on && !this.alarm.isSet) this.wait();
      },
      Math.max(ms, SOONEST_MS),
    );
  }
}
