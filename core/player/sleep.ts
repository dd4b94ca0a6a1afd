import { MINUTE_MS } from '@/core/numbers';
import type { TimersPort } from '@/core/player/ports';
import { SingleTimer } from '@/core/player/timers';

export type SleepChoice = number | 'page' | 'surah';
/** Minutes, or the end of the page or surah. */
export const SLEEP_OPTIONS: readonly SleepChoice[] = [15, 30, 60, 'page', 'surah'];

/** A page or surah is the one that is heard by then, not the one where this was chosen. */
export type PlayerSleep = { kind: 'time'; minutes: number; endsAt: number } | { kind: 'page' | 'surah' };

/** When the recitation is to fall silent by itself. It holds while one voice takes over from another. */
export class SleepTimer {
  chosen: PlayerSleep | null = null;
  private readonly alarm: SingleTimer;

  constructor(
    timers: TimersPort,
    /** Called when the minutes are over. */
    private readonly fallAsleep: () => void,
  ) {
    this.alarm = new SingleTimer(timers);
  }

  choose(choice: SleepChoice | null, now = Date.now()) {
    this.alarm.clear();
    if (typeof choice === 'number') {
      this.chosen = { kind: 'time', minutes: choice, endsAt: now + choice * MINUTE_MS };
      this.alarm.set(() => {
        this.chosen = null;
        this.fallAsleep();
      }, choice * MINUTE_MS);
    } else this.chosen = choice && { kind: choice };
  }
}
