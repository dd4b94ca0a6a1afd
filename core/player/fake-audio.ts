import type { PackFiles } from '@/core/content/packs';
import type { MediaHandlers, MediaPlayerPort, TimersPort } from './ports';
import type { Timings } from './timings';

/** For tests: a clock that is advanced by hand, with timers and players that follow it. */
export function fakeAudio(lengths: (address: string) => number | undefined) {
  let now = 0;
  let last = 0;
  const due = new Map<number, { at: number; run: () => void }>();

  const timers: TimersPort = {
    set: (run, ms) => {
      last += 1;
      due.set(last, { at: now + Math.max(ms, 0), run });
      return last;
    },
    clear: (timer) => void due.delete(timer),
  };

  function advance(ms: number) {
    const end = now + ms;
    for (;;) {
      const [next] = [...due].filter(([, { at }]) => at <= end).sort(([, a], [, b]) => a.at - b.at);
      if (!next) break;
      due.delete(next[0]);
      now = Math.max(now, next[1].at);
      next[1].run();
    }
    now = end;
  }

  const heard: string[] = [];
  /** The names of the players that sound now. */
  const sounding = new Set<string>();

  /** Loads at once, and ends to the millisecond. `fail` breaks its sound off. */
  function media(name: string): MediaPlayerPort & { fail(): void } {
    let address = '';
    let handlers: MediaHandlers | null = null;
    let from = 0;
    let since: number | null = null;
    let rate = 1;
    let end = 0;
    const length = () => lengths(address) ?? 0;
    const position = () => Math.min(from + (since === null ? 0 : (now - since) * rate), length());
    const settle = () => {
      from = position();
      if (since !== null) since = now;
      if (since === null) sounding.delete(name);
      else sounding.add(name);
      timers.clear(end);
      const own = handlers;
      if (since !== null)
        end = timers.set(
          () => {
            from = length();
            since = null;
            sounding.delete(name);
            own?.onEnded();
          },
          (length() - from) / rate,
        );
    };
    return {
      load: (wanted, told) => {
        address = wanted;
        handlers = told;
        from = 0;
        since = null;
        settle();
        timers.set(() => {
          if (handlers !== told) return;
          if (lengths(wanted) === undefined) told.onError('broken');
          else told.onReady?.(length());
        }, 0);
      },
      play: () => {
        since ??= now;
        settle();
        heard.push(`${name}${address}@${Math.round(position())}`);
      },
      pause: () => {
        from = position();
        since = null;
        settle();
      },
      seek: (ms) => {
        from = ms;
        if (since !== null) since = now;
        settle();
      },
      setRate: (next) => {
        settle();
        rate = next;
        settle();
      },
      stop: () => {
        handlers = null;
        since = null;
        from = 0;
        settle();
      },
      position: () => (handlers ? position() : null),
      release: () => {},
      fail: () => {
        since = null;
        settle();
        handlers?.onError('broken off');
      },
    };
  }

  return { timers, media, advance, heard, sounding, now: () => now };
}

/** Timings in which each ayah lasts `ayahMs`, and each word `wordMs`. */
export function fakeTimings(
  id: string,
  counts: Record<number, number>,
  ayahMs = 1000,
  wordMs = 250,
): Timings {
  return {
    id,
    cues: (surah) =>
      Array.from({ length: counts[surah] ?? 0 }, (_, at) => ({
        startMs: at * ayahMs,
        endMs: (at + 1) * ayahMs,
      })),
    words: (_, ayah) =>
      Array.from(
        { length: ayahMs / wordMs },
        (_, at) => [(ayah - 1) * ayahMs + at * wordMs, at + 1] as const,
      ),
  };
}

/** Files named by their surah, with both openings unless `openings` is false. */
export const filesOf = (surahs: readonly number[], openings = true, name = ''): PackFiles => ({
  has: (surah) => surahs.includes(surah),
  url: (surah) => `${name}${surah}`,
  prelude: (which) => (openings ? which : undefined),
});
