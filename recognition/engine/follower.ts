import type { Config } from '../config';
import type { WordVerdict } from '../judging/verdict';
import type { VerdictTracer } from '../judging/verdicts';
import type { AyahPlace } from '../quran/places';
import type { EngineEvent } from './events';

type Figures = Pick<WordVerdict, 'state' | 'distance' | 'heardRatio' | 'margin'>;

/** The events of a step, and whether the recitation moved on in it. */
type Report = { readonly events: EngineEvent[]; readonly progressed: boolean };

/** Follows the reciter from the place where they were found, and reports what is new since the last step. */
export class Follower {
  /** Checks in a row at which the reciter was hard to follow. */
  struggles = 0;
  /** The last sounds at the previous check. Two checks must find the same ayah before the engine moves there. */
  heardBefore = '';

  /** Whether "lost" was reported. Reset it to report that again: the user is told some seconds after the last report. */
  reportedLost = false;

  private cursorWord = -1;
  private readonly reported = new Map<number, Figures>();
  private wasSettled = false;
  private completed = false;

  constructor(
    readonly tracer: VerdictTracer,
    private readonly cfg: Config,
  ) {}

  get tracker() {
    return this.tracer.tracker;
  }

  /** True while too many sounds don't fit the text to judge any word. */
  get isHeld() {
    return (this.tracker.costRate(this.cfg.holdWindow) ?? 0) >= this.cfg.holdRate;
  }

  get cursorAyah(): AyahPlace {
    const { tracker } = this;
    return { surah: tracker.surah, ayah: tracker.corpus.wordAyah[tracker.cursorWordIndex] };
  }

  /** Returns the moved cursor, the changed verdicts and the surah's end. `fresh`: characters came with this step. */
  report(fresh: boolean, settled: boolean): Report {
    if (this.isHeld) return { events: [], progressed: false };
    const events: EngineEvent[] = [];
    const cursor = this.cursor();
    if (cursor) events.push(cursor);

    // Words that are only judged because the reciter paused are no progress.
    const justSettled = !fresh && settled && !this.wasSettled;
    const resumed = fresh && this.wasSettled;
    const verdicts = this.tracer.verdicts(settled);
    const changes = this.changes(verdicts, resumed);
    if (changes.length) events.push({ type: 'verdicts', changes });
    this.wasSettled = settled;

    const { endWord, reachedEnd, surah } = this.tracker;
    const lastWord = verdicts.at(-1);
    const judged = lastWord?.wordIndex === endWord - 1 && lastWord.state !== 'pending';
    if (!this.completed && reachedEnd && judged) {
      this.completed = true;
      events.push({ type: 'completed', surah });
    }
    const judgedNew = !justSettled && changes.some(({ state }) => state !== 'pending');
    return { events, progressed: !!cursor || judgedNew };
  }

  /** Reports once that the reciter is lost, and again only after they were found. */
  reportLost(): EngineEvent[] {
    const news = this.tracker.lost && !this.reportedLost;
    this.reportedLost = this.tracker.lost;
    return news ? [{ type: 'lost' }] : [];
  }

  private cursor(): EngineEvent | null {
    const { cursorWordIndex: wordIndex, corpus } = this.tracker;
    if (wordIndex === this.cursorWord) return null;
    this.cursorWord = wordIndex;
    const [surah, ayah] = [corpus.wordSurah[wordIndex], corpus.wordAyah[wordIndex]];
    return { type: 'cursor', surah, ayah, word: corpus.wordInAyah[wordIndex], wordIndex };
  }

  private changes(verdicts: readonly WordVerdict[], resumed: boolean) {
    const changes = verdicts.filter((verdict) => {
      const before = this.reported.get(verdict.wordIndex);
      if (!before) return true;
      const waits = before.state === 'pending' && verdict.state === 'pending' && !resumed;
      return !waits && !sameFigures(before, verdict);
    });
    for (const verdict of changes) this.reported.set(verdict.wordIndex, verdict);
    if (this.reported.size > verdicts.length) {
      const present = new Set(verdicts.map(({ wordIndex }) => wordIndex));
      for (const word of this.reported.keys()) if (!present.has(word)) this.reported.delete(word);
    }
    return changes;
  }
}

const sameFigures = (one: Figures, other: Figures) =>
  one === other ||
  (one.state === other.state &&
    one.distance === other.distance &&
    one.heardRatio === other.heardRatio &&
    one.margin === other.margin);
