import type { TimersPort } from '@/core/player/ports';
import { FOLLOW_HAND_MS } from './verse-list';

/** After the finger is lifted, the list glides on for up to this long. A busy app gets those scroll events late. */
const GLIDE_MS = 1000;
/** A scroll has ended once the list hasn't moved for this long. */
const REST_MS = 160;
/** How long a smooth scroll by the app takes. */
const APP_SCROLL_MS = 450;

const NEVER = Number.NEGATIVE_INFINITY;

/** Tells the user's scrolls of a list from the app's, and knows when they have ended. Never scrolls the list itself. */
export class UserScroll {
  private held = false;
  /** When the user last moved the list, or `NEVER` if the app has scrolled it since. */
  private movedAt = NEVER;
  private appScrollsUntil = NEVER;
  /** Of the list's content at the last `scrollByCommand`. */
  private height = 0;
  private running: { timer: number; report: () => void } | null = null;

  constructor(private readonly ports: { timers: TimersPort; now: () => number }) {}

  /** Call this when the user starts or stops pushing the list. */
  hold = (held: boolean) => {
    if (held || this.held) this.movedAt = this.ports.now();
    this.held = held;
  };

  /**
   * Call this before `move` while a screen reader is on. It scrolls by commands, so that no `hold` tells of the user.
   * When the list moves because ayahs were added above, it has another `height` than before.
   */
  scrollByCommand(height: number) {
    const now = this.ports.now();
    if (height === this.height && now >= this.appScrollsUntil) this.movedAt = now;
    this.height = height;
  }

  /** Call this when the list has moved. If the user moved it, calls the last `report` once the scroll has ended. */
  move(report: () => void) {
    const now = this.ports.now();
    if (!this.held && now - this.movedAt > GLIDE_MS) return;
    this.movedAt = now;
    this.drop();
    this.running = { timer: this.ports.timers.set(this.end, REST_MS), report };
  }

  /** Ends a running scroll now. False if there was none. */
  end = (): boolean => {
    const ended = this.running;
    this.drop();
    ended?.report();
    return ended !== null;
  };

  /** Call this before the app scrolls the list. A running scroll of the user is still reported. */
  startAppScroll() {
    this.movedAt = NEVER;
    this.appScrollsUntil = this.ports.now() + APP_SCROLL_MS;
  }

  /** Forgets the user's scrolls, without a report. */
  reset() {
    this.drop();
    this.held = false;
    this.movedAt = NEVER;
    this.height = 0;
  }

  /** Whether the user, and not the app, has scrolled the list last. */
  scrolledLast = () => this.movedAt !== NEVER;

  /** Whether the user scrolls the list, or did a moment ago. */
  isInHand = () => this.held || this.ports.now() - this.movedAt < FOLLOW_HAND_MS;

  /** Whether nobody scrolls the list, neither the user nor the app. */
  isFree = () => this.ports.now() >= this.appScrollsUntil && !this.isInHand();

  private drop() {
    if (this.running) this.ports.timers.clear(this.running.timer);
    this.running = null;
  }
}
