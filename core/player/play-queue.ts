import type { QueueInfo } from '@/core/player/state';
import type { Portion } from '@/core/quran/units';

/** The parts of a playlist, played one after another; those that can't play are passed over. */
export class PlayQueue {
  private readonly items: readonly Portion[];
  private at: number;

  constructor(
    parts: readonly Portion[],
    at: number,
    private readonly label: string,
    private readonly id: string | null,
  ) {
    this.items = parts
      .filter(({ surah, from, to }) => surah >= 1 && surah <= 114 && from >= 1 && to >= from)
      .map(({ surah, from, to }) => ({ surah, from, to }));
    this.at = Math.min(Math.max(Math.trunc(at) || 0, 0), this.items.length);
  }

  get info(): QueueInfo {
    const count = this.items.length;
    return { id: this.id, label: this.label, index: Math.max(Math.min(this.at, count - 1), 0), count };
  }

  /** The first part from here on that plays, and those before it that don't. */
  settle(plays: (part: Portion) => boolean): { item: Portion | null; skipped: Portion[] } {
    const skipped: Portion[] = [];
    for (; this.at < this.items.length; this.at += 1) {
      const item = this.items[this.at];
      if (plays(item)) return { item, skipped };
      skipped.push(item);
    }
    return { item: null, skipped };
  }

  next(plays: (part: Portion) => boolean) {
    this.at = Math.min(this.at + 1, this.items.length);
    return this.settle(plays);
  }
}
