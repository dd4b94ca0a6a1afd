import type { KeyValueStore } from '@/core/document/split-store';
import { addDays, type CivilDate } from '@/core/prayer/civil-date';

const DAYS_KEPT = 3;

/** Remembers which adhans have sounded, so that none sounds twice. Keys begin with the place's date. */
export class FiredLedger {
  private keys: string[];

  constructor(
    private readonly store: Pick<KeyValueStore, 'get' | 'set'>,
    private readonly storageKey = 'velmo.fired',
  ) {
    this.keys = stored(store, storageKey);
  }

  has(key: string): boolean {
    return this.keys.includes(key);
  }

  /** `day` is the place's date now: keys from before the last days are let go. */
  add(key: string, day: CivilDate): void {
    const oldest = addDays(day, -DAYS_KEPT);
    const kept = this.keys.filter((old) => old.slice(0, oldest.length) >= oldest);
    this.save(kept.includes(key) ? kept : [...kept, key]);
  }

  /** Lets go of keys that turned out to be wrong. */
  forget(isWrong: (key: string) => boolean): void {
    if (this.keys.some(isWrong)) this.save(this.keys.filter((key) => !isWrong(key)));
  }

  all(): string[] {
    return [...this.keys];
  }

  private save(keys: string[]): void {
    this.keys = keys;
    try {
      this.store.set(this.storageKey, JSON.stringify(keys));
    } catch {} // the next change writes the whole list again
  }
}

function stored(store: Pick<KeyValueStore, 'get'>, key: string): string[] {
  try {
    const keys: unknown = JSON.parse(store.get(key) ?? '[]');
    return Array.isArray(keys) ? keys.filter((entry) => typeof entry === 'string') : [];
  } catch {
    return [];
  }
}
