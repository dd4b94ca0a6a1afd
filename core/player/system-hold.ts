import type { PlayerStatus } from '@/core/player/state';

/** What befalls the sound from outside: the system stops or starts it, a call comes and goes, headphones are pulled out. */
export type SoundEvent =
  'pause' | 'resume' | 'interruption-began' | 'interruption-ended' | 'headphones-out' | 'focus-lost';

export type PlayerControl = {
  status(): PlayerStatus;
  toggle(): void;
  pause(): void;
  stop(): void;
  stepSurah(offset: 1 | -1): number;
  seekMs(ms: number): void;
};

/** One interruption may be told twice within this time. */
const SAME_CALL_MS = 2000;
/** So soon after a call that wasn't to resume, a start by the system still belongs to it. */
const CALL_END_RESUME_MS = 3000;

/** Pauses for what comes in between, and goes on after it, but only where the listener would expect that. */
export class SystemHold {
  /** When the player was paused to go on later. */
  private heldAt: number | null = null;
  private interrupted = false;
  private endedAt: number | null = null;
  private stayPaused = false;

  constructor(
    private readonly control: PlayerControl,
    private readonly now: () => number = Date.now,
  ) {}

  system(event: SoundEvent, mayResume = true): 'hold' | 'pause' | 'resume' | '' {
    const plays = this.control.status() === 'playing';
    switch (event) {
      case 'pause':
      case 'interruption-began':
        if (plays) {
          this.heldAt = this.now();
          this.interrupted = true;
          this.endedAt = null;
          this.control.pause();
          return 'hold';
        }
        // Another call during the pause of the first: nobody expects sound after it.
        if (event !== 'pause' && this.heldAt !== null && this.now() - this.heldAt > SAME_CALL_MS)
          this.heldAt = null;
        return '';
      case 'headphones-out':
      case 'focus-lost':
        this.heldAt = null;
        this.interrupted = false;
        this.stayPaused = true;
        if (plays) this.control.pause();
        return plays ? 'pause' : '';
      case 'interruption-ended':
        if (this.interrupted) this.endedAt = this.now();
        if (mayResume && this.heldAt !== null) return this.resume();
        this.heldAt = null;
        return '';
      case 'resume': {
        if (this.stayPaused) return '';
        const late = this.endedAt !== null && this.now() - this.endedAt > CALL_END_RESUME_MS;
        const refused = this.heldAt === null && this.interrupted && !late;
        if (this.heldAt === null) this.forget();
        return refused ? '' : this.resume();
      }
    }
  }

  /** To be told of every change of the player. */
  status(status: PlayerStatus) {
    if (status === 'paused') return;
    this.heldAt = null;
    if (status === 'playing' || status === 'idle') this.stayPaused = false;
    if (status === 'idle') this.forget();
  }

  private forget() {
    this.interrupted = false;
    this.endedAt = null;
  }

  private resume(): 'resume' | '' {
    this.heldAt = null;
    this.forget();
    if (this.control.status() !== 'paused') return '';
    this.control.toggle();
    return 'resume';
  }
}
