import type { VerdictTracer } from '../judging/verdicts';
import type { AyahPlace } from '../quran/places';
import {
  type AyahTally,
  accumulateSnapshot,
  ayahKey,
  mergeTallies,
  snapshotTallies,
  type Tallies,
  type WordCount,
  wasRecited,
} from './tallies';

type TracerTallies = { readonly tracer: VerdictTracer; readonly tallies: Tallies };

/** Counts the words of each ayah through a whole recitation, wherever the reciter goes in it. */
export class TallyCounter {
  private readonly earlier = new Map<string, AyahTally>();
  /** The last counted words. Kept apart, since the same tracer may count them again. */
  private lastCounted: TracerTallies | null = null;
  private lastTally: TracerTallies | null = null;

  constructor(private readonly wordCount: WordCount) {}

  /** Counts the tracer's words. Replaces the last count if it was of the same tracer. */
  count(tracer: VerdictTracer) {
    if (this.lastCounted?.tracer !== tracer) this.saveLastCounted();
    this.lastCounted = { tracer, tallies: this.tally(tracer) };
  }

  /** Counts all words of an ayah as recited. */
  addAyah({ surah, ayah }: AyahPlace): AyahTally {
    this.saveLastCounted();
    const words = this.wordCount(surah, ayah);
    const counts = { ok: words, unsure: 0, wrong: 0, skipped: 0, pending: 0 };
    const tally = { surah, ayah, ...counts, words, firstSeen: this.earlier.size };
    this.earlier.set(ayahKey(tally), tally);
    return tally;
  }

  get counted(): Tallies {
    return this.lastCounted ? mergeTallies(this.earlier, this.lastCounted.tallies) : this.earlier;
  }

  /** The counted words, and those that the tracer is still following. */
  countedWith(tracer: VerdictTracer | null): Tallies {
    if (!tracer) return this.counted;
    const others = this.lastCounted?.tracer === tracer ? this.earlier : this.counted;
    return mergeTallies(others, this.tally(tracer));
  }

  private saveLastCounted() {
    if (this.lastCounted) accumulateSnapshot(this.earlier, this.lastCounted.tallies);
    this.lastCounted = null;
  }

  /** Counts all ayahs since this tracer began. It gives only the last words; earlier ayahs keep their last count. */
  private tally(tracer: VerdictTracer): Tallies {
    const before = this.lastTally?.tracer === tracer ? this.lastTally.tallies : new Map<string, AyahTally>();
    const verdicts = tracer.verdicts(true);
    const now = snapshotTallies(verdicts, this.wordCount);
    const [first] = verdicts;
    const tallies = new Map(
      [...before].filter(([, { ayah }]) => tracer.hasMore && (!first || ayah < first.ayah)),
    );
    for (const [key, tally] of now) {
      const known = before.get(key);
      // A reciter who goes back may repeat only a part of the ayah: it still counts as recited.
      const stands = known && tracer.wentBack && wasRecited(known) && !wasRecited(tally);
      const firstSeen = known?.firstSeen ?? before.size + tally.firstSeen;
      tallies.set(key, stands ? known : { ...tally, firstSeen });
    }
    this.lastTally = { tracer, tallies };
    return tallies;
  }
}
