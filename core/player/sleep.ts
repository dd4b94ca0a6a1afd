import { MINUTE_MS } from '@/core/numbers';
import type { TimersPort } from './ports';
import { SingleTimer } from './timers';

export type SleepChoice = number | 'page' | 'surah';
/** Minutes, or the end of the page or surah. */
export const SLEEP_OPTIONS: readonly SleepChoice[] = [15, 30, 60, 'page', 'surah'];

/** "page" and "surah" mean the one that is playing by then, not the one where the user chose this. */
export type PlayerSleep = { kind: 'time'; minutes: number; endsAt: number } | { kind: 'page' | 'surah' };

/** Holds when the recitation is to stop by itself. Runs on while one voice takes over from another. */
export class SleepTimer {
  chosen: PlayerSleep | null = null;
  private readonly timer: SingleTimer;

  constructor(
    timers: TimersPort,
    /** Called when the minutes are over. */
    private readonly fallAsleep: () => void,
  ) {
    this.timer = new SingleTimer(timers);
  }

  choose(choice: SleepChoice | null, now = Date.now()) {
    this.timer.clear();
    if (typeof choice === 'number') {
      this.chosen = { kind: 'time', minutes: choice, endsAt: now + choice * MINUTE_MS };
      this.timer.set(() => {
        this.chosen = null;
        this.fallAsleep();
      }, choice * MINUTE_MS);
    } else this.chosen = choice && { kind: choice };
  }
}
