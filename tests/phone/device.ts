import { Clock } from './clock';

/** What the parts of the simulated phone share. It stays when Android ends the app. */
export class Device {
  readonly clock: Clock;
  /** What a phone would have thrown or logged as an error. */
  readonly problems: string[] = [];
  /** Whether another app is in front, or the screen is off. */
  isAway = false;
  isOnline = true;
  /** How fast downloads are. */
  bytesPerSecond = Number.POSITIVE_INFINITY;

  /** `folder` is for files, `texts` are the key-value stores; requests go to `services`. */
  constructor(
    readonly folder: string,
    readonly texts: Map<string, string>,
    readonly services: string,
    at?: string,
  ) {
    this.clock = new Clock(at, (error) => this.problem(error));
  }

  problem = (error: unknown) => void this.problems.push(String((error as Error)?.stack ?? error));

  /** Sends an event of React Native's own to the running app. */
  emit: (event: string, news: object) => void = () => {};

  private readonly watchers: (() => void)[] = [];
  /** Calls a part of the phone when the app is left, and when the user comes back to it. */
  watch = (moved: () => void) => void this.watchers.push(moved);

  /** Opens another app, or turns the screen off. The app's timers rest then (`JavaTimerManager.kt`: `onHostPause`). */
  leave() {
    this.isAway = true;
    this.clock.restTimers(true);
    for (const moved of this.watchers) moved();
    this.emit('appStateDidChange', { app_state: 'background' });
  }

  /** Comes back to the app. */
  come() {
    this.isAway = false;
    this.clock.restTimers(false);
    for (const moved of this.watchers) moved();
    this.emit('appStateDidChange', { app_state: 'active' });
  }
}

/** A part of the phone that the app reaches through native modules. They are made anew whenever the app starts. */
export type Facility = {
  /** Modules of Expo's libraries, by name. */
  expo?: () => Record<string, object>;
  /** Modules of React Native and of other libraries, by name. */
  turbo?: () => Record<string, object>;
};
