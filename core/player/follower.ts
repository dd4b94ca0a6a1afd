import type { TimersPort } from '@/core/player/ports';
import { SingleTimer } from '@/core/player/timers';

/** What the system did to the sound, against the app's wish. */
export type SystemMove = 'pause' | 'resume';

/** A sound that stops for less long was not stopped by anybody. */
export const SYSTEM_PAUSE_SETTLE_MS = 600;

/** Compares what the app asked of a player with what the player does. */
export class PlaybackFollower {
  private wants: 'none' | 'play' | 'pause' = 'none';
  private sounding = false;
  /** Whether it was quiet since the app last wanted that. */
  private hushed = true;
  private told = false;
  private readonly alarm: SingleTimer;

  constructor(
    timers: TimersPort,
    private readonly notify: (move: SystemMove) => void,
    /** Stops the player without a new wish. */
    private readonly hush: () => void,
  ) {
    this.alarm = new SingleTimer(timers);
  }

  asked(wish: 'load' | 'play' | 'pause' | 'stop') {
    this.alarm.clear();
    this.told = false;
    if (wish === 'load' || wish === 'stop') this.sounding = false;
    this.hushed = !this.sounding;
    this.wants = wish === 'play' ? 'play' : wish === 'stop' ? 'none' : 'pause';
  }

  /** The end of a sound is nobody's doing. */
  ended() {
    this.alarm.clear();
    this.wants = 'none';
    this.sounding = false;
  }

  sounds(now: boolean) {
    this.sounding = now;
    if (!now) this.hushed = true;
    if (now) {
      this.alarm.clear();
      this.told = false;
      if (this.wants !== 'pause' || !this.hushed) return;
      this.notify('resume');
      if (this.wants === 'pause') this.hush();
    } else if (this.wants === 'play' && !this.told && !this.alarm.isSet)
      this.alarm.set(() => {
        if (this.wants !== 'play' || this.sounding) return;
        this.told = true;
        this.notify('pause');
      }, SYSTEM_PAUSE_SETTLE_MS);
  }
}
