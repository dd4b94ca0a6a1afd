import type { AppProcess } from './app-process';
import { Clock } from './clock';

/** What the parts of the simulated phone share. It stays when Android ends the app. */
export class Device {
  readonly clock: Clock;
  /** What a phone would have thrown or logged as an error. */
  readonly problems: string[] = [];
  /** Whether another app is in front, or the screen is off. */
  isAway = false;
  /** Whether React Native takes an app in the background for an open one. It then doesn't tell when that is opened. */
  isTakenForOpen = false;
  /** Whether the phone lies still with its screen off. Only alarms that may wake it are in time then. */
  isAsleep = false;
  /** Whether a screen reader is on. */
  isReadAloud = false;
  /** What a screen reader says by itself. */
  readonly said: string[] = [];
  isOnline = true;
  /** How fast downloads are. */
  bytesPerSecond = Number.POSITIVE_INFINITY;
  /** The global object of the running app. */
  world: Record<string, unknown> = {};
  zone = 'Europe/London';
  /** The background tasks that keep the app's timers going. */
  private readonly tasks = new Set<string>();
  private readonly waiting = new Set<() => void>();

  /** `folder` is for files, `texts` are the key-value stores; requests go to `services`. */
  constructor(
    readonly folder: string,
    readonly texts: Map<string, string>,
    readonly services: string,
    /** The size of the screen in points, and the phone's setting for that of texts. */
    readonly look: { size: readonly [number, number]; textSize: number },
    at?: string,
  ) {
    this.clock = new Clock(at, (error) => this.problem(error));
  }

  problem = (error: unknown) => void this.problems.push(String((error as Error)?.stack ?? error));

  /** The time on the phone's clock, such as "20:34". */
  clockTime = (at = this.clock.now()) =>
    new Intl.DateTimeFormat('en-GB', { timeZone: this.zone, hour: '2-digit', minute: '2-digit' }).format(at);

  /** Sends an event of React Native's own to the running app. */
  emit: (event: string, news: unknown) => void = () => {};

  private readonly watchers: (() => void)[] = [];
  /** Calls a part of the phone when the app is left, and when the user comes back to it. */
  watch = (moved: () => void) => void this.watchers.push(moved);

  /** The app's process, which Android starts and ends. */
  app!: AppProcess;

  /** Opens another app, or turns the screen off. */
  leave() {
    this.isAway = true;
    this.isTakenForOpen = false;
    this.restTimers();
    for (const moved of this.watchers) moved();
    this.emit('appStateDidChange', { app_state: 'background' });
  }

  /** Comes back to the app. */
  come() {
    this.wake();
    this.isAway = false;
    this.restTimers();
    for (const moved of this.watchers) moved();
    if (!this.isTakenForOpen) this.emit('appStateDidChange', { app_state: 'active' });
    this.isTakenForOpen = false;
  }

  /** Turns the screen off and lays the phone down. */
  sleep() {
    if (!this.isAway) this.leave();
    this.isAsleep = true;
    this.restTimers();
  }

  /** Turns the screen on. */
  wake() {
    this.isAsleep = false;
    this.restTimers();
    for (const run of [...this.waiting]) if (this.waiting.delete(run)) run();
  }

  /** Runs what Android puts off while the phone sleeps: all alarms but those that may wake it. */
  whenAwake = (run: () => void) => {
    if (this.isAsleep) this.waiting.add(run);
    else run();
  };

  /** Forgets all that, as the phone turns off. */
  stopWaiting() {
    this.isAsleep = false;
    this.waiting.clear();
  }

  /** The app's timers go on in the background, too, while a task runs (`JavaTimerManager.kt`: `onHeadlessJsTaskStart`). */
  keepTimers(task: string, areKept: boolean) {
    if (areKept) this.tasks.add(task);
    else this.tasks.delete(task);
    this.restTimers();
  }

  endTasks() {
    this.tasks.clear();
    this.restTimers();
  }

  private restTimers() {
    const isInBackground = this.isAway && (this.isAsleep || !this.isTakenForOpen);
    this.clock.restTimers(isInBackground && this.tasks.size === 0, this.isAsleep);
  }
}

/** A part of the phone that the app reaches through native modules. They are made anew whenever the app starts. */
export type Facility = {
  /** Modules of Expo's libraries, by name. */
  expo?: () => Record<string, object>;
  /** Modules of React Native and of other libraries, by name. */
  turbo?: () => Record<string, object>;
  /** Called when the app's code ends, mostly with its process. */
  end?: (withProcess: boolean) => void;
  /** Called when the phone turns off. */
  turnOff?: () => void;
  /** Called when the phone was turned on and first unlocked. Before that the app can't read what it has stored. */
  unlock?: () => void;
};
