import type { EditableDocument } from '@/core/document/stored-document';
import { addDays, type CivilDate } from '@/core/prayer/civil-date';

const DAYS_KEPT = 3;

/** Remembers which adhans have sounded, so that none sounds twice. Keys begin with the place's date. */
export class FiredLedger {
  private keys: readonly string[];

  constructor(private readonly kept: EditableDocument<readonly string[]>) {
    this.keys = kept.read();
  }

  has(key: string): boolean {
    return this.keys.includes(key);
  }

  /** `day` is the place's date now. Keys older than the last days are dropped. */
  add(key: string, day: CivilDate): void {
    const oldest = addDays(day, -DAYS_KEPT);
    const kept = this.keys.filter((old) => old.slice(0, oldest.length) >= oldest);
    this.save(kept.includes(key) ? kept : [...kept, key]);
  }

  /** Removes keys that turned out to be wrong. */
  forget(isWrong: (key: string) => boolean): void {
    if (this.keys.some(isWrong)) this.save(this.keys.filter((key) => !isWrong(key)));
  }

  all(): string[] {
    return [...this.keys];
  }

  private save(keys: readonly string[]): void {
    this.keys = keys;
    this.kept.update(() => keys); // where the store fails, the next change writes the whole list again
  }
}
