import { log } from '@/core/document/log';
import type { PlayerStatus } from '@/core/player/state';

/** The phone's say in who may sound, as far as the app asks for it itself. */
export type AudioFocusPort = {
  /** "denied" when it may not sound now. */
  request(): string;
  /** Gives the focus up after so many milliseconds. */
  release(graceMs: number): void;
};

export type FocusEvent = 'denied' | 'lost' | 'interrupted' | 'back';

/** So soon after another app took the focus, nothing starts by itself. */
const LOSS_GUARD_MS = 2000;
/** A pause between two surahs is no reason to let another player begin. */
const ABANDON_GRACE_MS = 1000;

export const wantsSound = (status: PlayerStatus) => status === 'playing' || status === 'loading';

/** Holds the focus for as long as the recitation wants to sound, and tells when others take it and give it back. */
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

  /** To be asked before each play. */
  mayPlay(): boolean {
    if (this.held && !this.away) this.wanted = true;
    else if (this.isGuarded || !this.ask()) this.deny();
    else this.wanted = true;
    return this.held && !this.away;
  }

  /** To be told of every change of the player. */
  status(status: PlayerStatus) {
    const before = this.wanted;
    this.wanted = wantsSound(status);
    if (before && !this.wanted) this.settle();
    if (!before && this.wanted && !this.held && this.lostAt === null && !this.ask()) this.deny();
  }

  /** What the phone says of the focus; other words mean nothing. */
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

  /** Told a moment later: the player that was refused has to know first that it plays, or it ignores the pause. */
  private deny = () => void Promise.resolve().then(() => this.notify('denied'));

  private ask(): boolean {
    const answer = tried('focus-request', () => this.door.request());
    if (answer === 'denied') return false;
    this.held = true;
    this.away = false;
    this.lostAt = null;
    return true;
  }

  private settle() {
    if (!this.held || this.away) return; // what was lent is still to come back
    this.held = false;
    tried('focus-release', () => this.door.release(ABANDON_GRACE_MS));
  }
}

/** A phone that breaks here must not silence the recitation. */
function tried<Answer>(what: string, call: () => Answer): Answer | null {
  try {
    return call();
  } catch (error) {
    log(`${what}-error`, error);
    return null;
  }
}
