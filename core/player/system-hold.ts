import type { PlayerStatus } from './state';

/** Events from outside the app: the system pauses or resumes the sound, a call comes and goes, headphones are pulled out. */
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

/** The phone may report one interruption twice within this time. */
const SAME_CALL_MS = 2000;
/** If the sound isn't to resume after a call, starts by the system are ignored for this long. */
const CALL_END_RESUME_MS = 3000;

/** Pauses for interruptions and resumes after them, but only where the user would expect that. */
export class SystemHold {
  /** When the player was paused for an interruption, to resume after it. */
  private heldAt: number | null = null;
  private interrupted = false;
  private endedAt: number | null = null;

  constructor(
    private readonly control: PlayerControl,
    private readonly now: () => number = Date.now,
  ) {}

  system(event: SoundEvent, mayResume = true): 'hold' | 'pause' | 'resume' | '' {
    const isPlaying = this.control.status() === 'playing';
    switch (event) {
      case 'pause':
      case 'interruption-began':
        if (isPlaying) {
          this.heldAt = this.now();
          this.interrupted = true;
          this.endedAt = null;
          this.control.pause();
          return 'hold';
        }
        // A second call while still paused for the first: the user doesn't expect sound after it.
        if (event !== 'pause' && this.heldAt !== null && this.now() - this.heldAt > SAME_CALL_MS)
          this.heldAt = null;
        return '';
      case 'headphones-out':
      case 'focus-lost':
        this.heldAt = null;
        if (isPlaying) this.control.pause();
        return isPlaying ? 'pause' : '';
      case 'interruption-ended':
        if (this.interrupted) this.endedAt = this.now();
        if (mayResume && this.heldAt !== null) return this.resume();
        this.heldAt = null;
        return '';
      case 'resume':
        if (this.heldAt === null && this.interrupted) {
          // The system starts the sound as soon as the call has ended. Later it is the user, on the lock screen.
          this.endedAt ??= this.now();
          if (this.now() - this.endedAt <= CALL_END_RESUME_MS) return '';
        }
        return this.resume();
    }
  }

  /** Call this on every change of the player's status. */
  status(status: PlayerStatus, isInCall = false) {
    if (status === 'paused') {
      // The system starts the sound after a call, also if the user has paused it in there.
      if (isInCall && this.heldAt === null) this.interrupted = true;
      return;
    }
    this.heldAt = null;
    if (status === 'playing' || status === 'idle') this.forget();
  }

  private forget() {
    this.interrupted = false;
    this.endedAt = null;
  }

  private resume(): 'resume' | '' {
    this.heldAt = null;
    this.forget();
    const status = this.control.status();
    if (status !== 'paused' && status !== 'ended') return '';
    this.control.toggle();
    return 'resume';
  }
}
