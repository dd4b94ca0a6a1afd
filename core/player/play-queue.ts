import { clamp } from '@/core/numbers';
import type { Portion } from '@/core/quran/units';
import type { Queue, QueueInfo } from './state';

/** The parts of a playlist, played one after another. */
export class PlayQueue {
  private readonly items: readonly Portion[];
  private at: number;

  constructor(private readonly queue: Queue) {
    this.items = queue.items
      .filter(({ surah, from, to }) => surah >= 1 && surah <= 114 && from >= 1 && to >= from)
      .map(({ surah, from, to }) => ({ surah, from, to }));
    this.at = clamp(Math.trunc(queue.index) || 0, 0, this.items.length);
  }

  /** The queue that would play on from the current part. */
  get snapshot(): Queue {
    return { ...this.queue, items: this.items, index: this.at };
  }

  get info(): QueueInfo {
    const { id, label } = this.queue;
    const count = this.items.length;
    return {
      id,
      label,
      index: Math.max(Math.min(this.at, count - 1), 0),
      count,
      previousSurah: this.items[this.at - 1]?.surah,
      nextSurah: this.items[this.at + 1]?.surah,
    };
  }

  /** The current part; undefined after the last. */
  get item(): Portion | undefined {
    return this.items[this.at];
  }

  next() {
    this.at = Math.min(this.at + 1, this.items.length);
  }

  /** Moves on to the first part that can be played. Returns the parts that it skipped. */
  skipUnplayable(isPlayable: (part: Portion) => boolean): Portion[] {
    const skipped: Portion[] = [];
    for (; this.item && !isPlayable(this.item); this.next()) skipped.push(this.item);
    return skipped;
  }
}
