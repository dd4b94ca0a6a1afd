import type { TimersPort } from './ports';
import { SingleTimer } from './timers';

/** What the system did to the sound without the app's asking. */
export type SystemMove = 'pause' | 'resume';

/** A shorter silence is a hitch in the sound, and not the system's pause. */
export const SYSTEM_PAUSE_SETTLE_MS = 600;

/** Compares what the app asked of a player with what the player does, and reports what the system did to it. */
export class PlaybackFollower {
  private wants: 'none' | 'play' | 'pause' = 'none';
  private sounding = false;
  /** Whether the sound has stopped since the app last asked for that. */
  private hushed = true;
  private told = false;
  private readonly timer: SingleTimer;

  constructor(
    timers: TimersPort,
    private readonly notify: (move: SystemMove) => void,
    /** Pauses the player without a call of `asked`. */
    private readonly hush: () => void,
  ) {
    this.timer = new SingleTimer(timers);
  }

  asked(wish: 'load' | 'play' | 'pause' | 'stop') {
    this.timer.clear();
    this.told = false;
    if (wish === 'load' || wish === 'stop') this.sounding = false;
    this.hushed = !this.sounding;
    this.wants = wish === 'play' ? 'play' : wish === 'stop' ? 'none' : 'pause';
  }

  /** Call this when a sound has ended by itself, which isn't the system's pause. The lock screen can start it again. */
  ended() {
    this.timer.clear();
    this.wants = 'pause';
    this.hushed = true;
    this.sounding = false;
  }

  sounds(now: boolean) {
    this.sounding = now;
    if (!now) this.hushed = true;
    if (now) {
      this.timer.clear();
      this.told = false;
      if (this.wants !== 'pause' || !this.hushed) return;
      this.notify('resume');
      if (this.wants === 'pause') this.hush();
    } else if (this.wants === 'play' && !this.told && !this.timer.isSet)
      this.timer.set(() => {
        if (this.wants !== 'play' || this.sounding) return;
        this.told = true;
        this.notify('pause');
      }, SYSTEM_PAUSE_SETTLE_MS);
  }
}
