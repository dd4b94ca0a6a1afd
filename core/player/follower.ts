import type { TimersPort } from '@/core/player/ports';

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
  private timer: number | null = null;

  constructor(
    private readonly timers: TimersPort,
    private readonly tell: (move: SystemMove) => void,
    /** Stops the player without a new wish. */
    private readonly hush: () => void,
  ) {}

  asked(wish: 'load' | 'play' | 'pause' | 'stop') {
    this.cancel();
    this.told = false;
    if (wish === 'load' || wish === 'stop') this.sounding = false;
    this.hushed = !this.sounding;
    this.wants = wish === 'play' ? 'play' : wish === 'stop' ? 'none' : 'pause';
  }

  /** The end of a sound is nobody's doing. */
  ended() {
    this.cancel();
    this.wants = 'none';
    this.sounding = false;
  }

  sounds(now: boolean) {
    this.sounding = now;
    if (!now) this.hushed = true;
    if (now) {
      this.cancel();
      this.told = false;
      if (this.wants !== 'pause' || !this.hushed) return;
      this.tell('resume');
      if (this.wants === 'pause') this.hush();
    } else if (this.wants === 'play' && !this.told && this.timer === null)
      this.timer = this.timers.set(() => {
        this.timer = null;
        if (this.wants !== 'play' || this.sounding) return;
        this.told = true;
        this.tell('pause');
      }, SYSTEM_PAUSE_SETTLE_MS);
  }

  private cancel() {
    if (this.timer !== null) this.timers.clear(this.timer);
    this.timer = null;
  }
}
