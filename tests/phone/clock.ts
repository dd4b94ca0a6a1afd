import { setClock } from '../kit';

const { setTimeout, clearTimeout, setImmediate } = globalThis; // the app's world may replace them
const { now: realTime } = Date;

const FRAME_MS = 16;

type Timer = { id: number; at: number; every: number | null; run: () => void; isApps: boolean };

/**
 * The phone's time, for the app's timers and for what the phone does by itself. It runs with the real time; `pass` lets
 * it run ahead, as far as the app keeps up, so that an hour takes seconds and a busy machine changes nothing.
 */
export class Clock {
  private readonly timers = new Map<number, Timer>();
  private readonly immediates = new Set<number>();
  private readonly work = new Set<Promise<unknown>>();
  private last = 0;
  private alarm: ReturnType<typeof setTimeout> | undefined;
  private ahead: number;
  /** The time while `pass` runs, which counts no moment of its own. */
  private stoppedAt: number | null = null;
  private isStopped = false;
  /** Counts the app's starts. What an earlier one still waits for never comes. */
  private life = 0;
  /** Since when the app's timers rest. */
  private restsSince: number | null = null;
  private isAsleep = false;
  /** When the phone started, later by the time in which it slept. */
  private begun: number;

  /** `failed` hears of errors in the app's timers. */
  constructor(
    at: string | undefined,
    private readonly failed: (error: unknown) => void,
  ) {
    this.ahead = setClock(at);
    this.begun = this.now();
  }

  now = () => this.stoppedAt ?? realTime() + this.ahead;
  /** How long the phone has been awake, in milliseconds. */
  uptime = () => this.now() - this.begun;

  /** Runs the phone's own work, whatever the app is doing. Returns how to cancel it. */
  after(ms: number, run: () => void) {
    return this.add(this.now() + ms, null, run, false);
  }

  every(ms: number, run: () => void) {
    return this.add(this.now() + ms, ms, run, false);
  }

  /** Runs before the app's timers of the next frame, as what the phone draws. */
  nextFrame(run: () => void) {
    return this.add(frameAfter(this.now() + 1) - 1, null, run, false);
  }

  private add(at: number, every: number | null, run: () => void, isApps: boolean) {
    this.last += 1;
    const id = this.last;
    this.timers.set(id, { id, at, every, run, isApps });
    this.wait();
    return () => void this.timers.delete(id);
  }

  /** Returns how to ask whether the app that runs now hasn't ended. */
  get isAlive() {
    const { life } = this;
    return () => life === this.life;
  }

  /**
   * The timers of an app that starts. Android calls them with the frames of the screen, and not at all while the app is
   * in the background, unless a task runs (`JavaTimerManager.kt`: `TimerFrameCallback`, `onHostPause`).
   */
  get appTimers() {
    const { isAlive } = this;
    const set = (ms: number, every: number | null, run: () => void) => {
      if (!isAlive()) return 0;
      this.add(frameAfter(this.now() + (Number(ms) || 0)), every, run, true);
      return this.last;
    };
    const clear = (id: number) => void this.timers.delete(id);
    return {
      setTimeout: (work: Work, ms = 0, ...given: unknown[]) => set(ms, null, () => work(...given)),
      setInterval: (work: Work, ms = 0, ...given: unknown[]) => set(ms, ms, () => work(...given)),
      requestAnimationFrame: (draw: (at: number) => void) => set(0, null, () => draw(this.uptime())),
      setImmediate: (work: Work, ...given: unknown[]) => {
        this.last += 1;
        const id = this.last;
        if (isAlive()) this.immediates.add(id);
        setImmediate(() => {
          if (!this.immediates.delete(id) || this.isStopped) return;
          this.attempt(() => work(...given));
        });
        return id;
      },
      clearTimeout: clear,
      clearInterval: clear,
      cancelAnimationFrame: clear,
      clearImmediate: (id: number) => void this.immediates.delete(id),
    };
  }

  /**
   * Lets the app's timers rest, or go on. Those that have come due then run with the next frame, the repeating ones once.
   * They don't count the time in which the phone sleeps (`JavaTimerManager.kt`: `nanoTime`).
   */
  restTimers(areResting: boolean, isAsleep = false) {
    const now = this.now();
    const slept = this.isAsleep && this.restsSince !== null ? now - this.restsSince : 0;
    if (slept > 0)
      for (const timer of this.timers.values()) if (timer.isApps) timer.at = frameAfter(timer.at + slept);
    this.begun += slept;
    this.restsSince = areResting ? now : null;
    this.isAsleep = isAsleep;
    this.wait();
  }

  /** Forgets what the app waits for, as its process ends. */
  endApp() {
    this.life += 1;
    for (const [id, { isApps }] of this.timers) if (isApps) this.timers.delete(id);
    this.immediates.clear();
  }

  /** Lets `pass` wait for work that takes real time, such as a request. An app that has ended meanwhile gets no answer. */
  during<Result>(work: Promise<Result>): Promise<Result> {
    const { isAlive } = this;
    const done = work.then(
      () => void this.work.delete(done),
      () => void this.work.delete(done),
    );
    this.work.add(done);
    return new Promise((resolve, reject) => {
      work.then(
        (result) => isAlive() && resolve(result),
        (error) => isAlive() && reject(error),
      );
    });
  }

  /** Answers the app after some time, unless it has ended by then. */
  answer<Result>(ms: number, work: () => Result): Promise<Result> {
    const { isAlive } = this;
    return new Promise((resolve, reject) => {
      this.after(ms, () => {
        try {
          const result = work();
          if (isAlive()) resolve(result);
        } catch (error) {
          if (isAlive()) reject(error);
        }
      });
    });
  }

  /** Lets time pass, with all that happens in it. */
  async pass(ms: number) {
    const end = this.now() + ms;
    this.stoppedAt = this.now();
    await this.settle();
    for (let next = this.next(); next && next.at <= end; next = this.next()) {
      this.moveTo(Math.max(this.stoppedAt, next.at));
      this.fire(next);
      await this.settle();
    }
    this.moveTo(end);
    this.stoppedAt = null;
    this.wait();
  }

  /** Also moves the time of the services. */
  private moveTo(at: number) {
    this.stoppedAt = at;
    this.ahead = setClock(new Date(at).toISOString());
  }

  /** Waits until the app has nothing more to do now. */
  private async settle() {
    for (;;) {
      await new Promise((next) => setImmediate(next));
      if (this.work.size > 0) await Promise.race(this.work);
      else if (this.immediates.size === 0) return;
    }
  }

  private next() {
    let next: Timer | undefined;
    for (const timer of this.timers.values())
      if (!(timer.isApps && this.restsSince !== null) && (!next || timer.at < next.at)) next = timer;
    return next;
  }

  private fire(timer: Timer) {
    if (timer.every === null) this.timers.delete(timer.id);
    else
      timer.at = timer.isApps ? frameAfter(this.now() + timer.every) : this.now() + Math.max(1, timer.every);
    if (timer.isApps) this.attempt(timer.run);
    else timer.run();
  }

  private attempt(run: () => void) {
    try {
      run();
    } catch (error) {
      this.failed(error);
    }
  }

  /** Waits for the next timer in real time. */
  private wait() {
    clearTimeout(this.alarm);
    const next = this.isStopped || this.stoppedAt !== null ? undefined : this.next();
    if (!next) return;
    this.alarm = setTimeout(
      () => {
        if (this.stoppedAt !== null) return;
        const due = this.next();
        if (due && due.at <= this.now()) this.fire(due);
        this.wait();
      },
      Math.max(0, next.at - this.now()),
    );
  }

  stop() {
    this.isStopped = true;
    clearTimeout(this.alarm);
  }
}

type Work = (...given: unknown[]) => void;

/** The next frame after a time: a timer that is due at a frame waits for the one after it. */
const frameAfter = (at: number) => (Math.floor(at / FRAME_MS) + 1) * FRAME_MS;
