import type { TimersPort } from '@/core/player/ports';

/** A user who leaves sooner turned to the last page only to finish the one before. */
const GLANCE_MS = 5000;

/**
 * Tells when the mushaf's last page is read, since no turn follows it: when the user leaves it, or after as long a stay
 * as on the page before.
 */
export class LastPage {
  private turnedAt: number;
  private timer: number | null = null;

  constructor(
    private readonly ports: { timers: TimersPort; now: () => number },
    private readonly onRead: () => void,
  ) {
    this.turnedAt = ports.now();
  }

  onTurn(isLast: boolean) {
    const now = this.ports.now();
    const stay = Math.max(GLANCE_MS, now - this.turnedAt);
    this.turnedAt = now;
    if (isLast) this.timer = this.ports.timers.set(this.onLeave, stay);
  }

  /** Call this before the user leaves a page, be it for another one or for another screen. */
  onLeave = () => {
    if (this.timer !== null) this.ports.timers.clear(this.timer);
    this.timer = null;
    if (this.ports.now() - this.turnedAt >= GLANCE_MS) this.onRead();
  };
}
