import * as v from 'valibot';
import { listOf } from '@/core/document/fields';
import type { KeyValueStore } from '@/core/document/split-store';
import { addDays, placeDateAt } from '@/core/prayer/civil-date';
import { FARD } from '@/core/prayer/terms';

const DAYS_KEPT = 3;

const outcome = v.object({
  key: v.pipe(v.string(), v.regex(/^\d{4}-\d{2}-\d{2}:/)),
  prayer: v.picklist(FARD),
  outcome: v.picklist(['played', 'stopped', 'failed', 'cut']),
  at: v.pipe(v.number(), v.finite()),
  muted: v.fallback(v.optional(v.literal(true)), undefined),
});
export type AdhanOutcome = v.InferOutput<typeof outcome>;

/** Records whether the adhans of the last days played. */
export class AdhanRecord {
  private entries: AdhanOutcome[];
  private readonly firstUse: number;

  constructor(
    private readonly store: Pick<KeyValueStore, 'get' | 'set'>,
    now = new Date(),
    private readonly key = 'velmo.adhanRecord',
  ) {
    const since = Number(this.read(`${key}.since`));
    this.firstUse = Number.isFinite(since) && since > 0 ? since : Number(now);
    if (this.firstUse !== since) this.write(`${key}.since`, String(this.firstUse));
    this.entries = parsed(this.read(key));
  }

  add(entry: AdhanOutcome, now: Date, zone: string) {
    const oldest = addDays(placeDateAt(now, zone), -DAYS_KEPT);
    const kept = this.entries.filter(({ key }) => key !== entry.key && key.slice(0, 10) >= oldest);
    this.entries = [...kept, entry];
    this.write(this.key, JSON.stringify(this.entries));
  }

  all = (): AdhanOutcome[] => [...this.entries];
  since = (): number => this.firstUse;

  private read(key: string) {
    try {
      return this.store.get(key);
    } catch {
      return null;
    }
  }

  private write(key: string, text: string) {
    try {
      this.store.set(key, text);
    } catch {} // the next entry writes the whole list again
  }
}

function parsed(text: string | null): AdhanOutcome[] {
  try {
    return v.parse(listOf(outcome), JSON.parse(text ?? '[]'));
  } catch {
    return [];
  }
}
