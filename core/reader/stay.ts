import type { TimersPort } from '@/core/player/ports';

/** A shorter stay doesn't count: the user may have turned to the last page only to finish the one before. */
const GLANCE_MS = 5000;

/**
 * Measures how long the user stays at a place, since no turn or scroll follows the last ayahs of a reading. Calls
 * `onEnd` when they leave, or on the mushaf's last page after as long a stay as on the page before.
 */
export class Stay {
  private begunAt: number;
  private timer: number | null = null;

  constructor(
    private readonly ports: { timers: TimersPort; now: () => number },
    private readonly onEnd: (ms: number) => void,
  ) {
    this.begunAt = ports.now();
  }

  /** Call this when the user turns a page, jumps or comes back. */
  begin(isLastPage = false) {
    const now = this.ports.now();
    const before = Math.max(GLANCE_MS, now - this.begunAt);
    this.begunAt = now;
    if (isLastPage) this.timer = this.ports.timers.set(this.end, before);
  }

  /** Call this before the user leaves what is shown, be it for another place or for another screen. */
  end = () => {
    if (this.timer !== null) this.ports.timers.clear(this.timer);
    this.timer = null;
    const ms = this.ports.now() - this.begunAt;
    if (ms >= GLANCE_MS) this.onEnd(ms);
  };
}
