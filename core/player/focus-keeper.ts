import { log } from '@/core/document/log';
import type { PlayerStatus } from './state';

/** The phone's audio focus: the app that has it may play. Used where the app has to ask for it itself. */
export type AudioFocusPort = {
  /** Returns "denied" if the app may not play now. */
  request(): string;
  /** Gives the focus up after `graceMs`. */
  release(graceMs: number): void;
};

export type FocusEvent = 'denied' | 'lost' | 'interrupted' | 'back';

/** For this long after another app took the focus, nothing may start. */
const LOSS_GUARD_MS = 2000;
/** Keeps the focus over the short pause between two surahs. */
const ABANDON_GRACE_MS = 1000;

export const wantsSound = (status: PlayerStatus) => status === 'playing' || status === 'loading';

/** Holds the audio focus while the recitation plays, and reports when other apps take it and give it back. */
export class FocusKeeper {
  private held = false;
  /** Held, but lent to a call or a notice. */
  private away = false;
  private wanted = false;
  private lostAt: number | null = null;

  constructor(
    private readonly door: AudioFocusPort,
    private readonly notify: (event: FocusEvent) => void,
    private readonly now: () => number = Date.now,
  ) {}

  /** Call this before each play. Asks for the focus if needed, and returns whether the app has it. */
  mayPlay(): boolean {
    if (this.held && !this.away) this.wanted = true;
    else if (this.isGuarded || !this.ask()) this.deny();
    else this.wanted = true;
    return this.held && !this.away;
  }

  /** Call this on every change of the player's status. */
  status(status: PlayerStatus) {
    const before = this.wanted;
    this.wanted = wantsSound(status);
    if (before && !this.wanted) this.settle();
    if (!before && this.wanted && !this.held && this.lostAt === null && !this.ask()) this.deny();
  }

  /** Handles a change that the phone reports, and ignores unknown ones. */
  change(change: unknown) {
    switch (change) {
      case 'loss':
        this.held = false;
        this.away = false;
        this.lostAt = this.now();
        return this.notify('lost');
      case 'loss-transient':
      case 'loss-transient-can-duck': // a recitation isn't played more quietly under something else
        if (!this.held) return;
        this.away = true;
        this.lostAt = this.now();
        return this.notify('interrupted');
      case 'gain':
        if (!this.held) return;
        this.away = false;
        this.lostAt = null;
        this.notify('back');
        if (!this.wanted) this.settle();
    }
  }

  private get isGuarded() {
    return this.lostAt !== null && this.now() - this.lostAt < LOSS_GUARD_MS;
  }

  /** Reports the refusal a moment later: the player ignores a pause until its status is "playing". */
  private deny = () => void Promise.resolve().then(() => this.notify('denied'));

  private ask(): boolean {
    const answer = tryOrNull('focus-request', () => this.door.request());
    if (answer === 'denied') return false;
    this.held = true;
    this.away = false;
    this.lostAt = null;
    return true;
  }

  private settle() {
    if (!this.held || this.away) return; // lent focus still comes back
    this.held = false;
    tryOrNull('focus-release', () => this.door.release(ABANDON_GRACE_MS));
  }
}

/** Null if the phone's module throws, which must not stop the recitation. */
function tryOrNull<Answer>(what: string, call: () => Answer): Answer | null {
  try {
    return call();
  } catch (error) {
    log(`${what}-error`, error);
    return null;
  }
}
