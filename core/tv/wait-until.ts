import type { TimersPort } from '@/core/player/ports';

export type Clock = { timers: TimersPort; now: () => number };

const CHECK_MS = 60;

/** Resolves when `isDone` returns true, or after `maxMs`. */
export function waitUntil(isDone: () => boolean, maxMs: number, { timers, now }: Clock): Promise<void> {
  const end = now() + maxMs;
  return new Promise((resolve) => {
    const check = () => {
      if (isDone() || now() >= end) resolve();
      else timers.set(check, CHECK_MS);
    };
    check();
  });
}
