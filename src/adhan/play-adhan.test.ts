import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DuaMode } from '@/core/document/terms';
import type { OpenSound, SoundStatus } from '@/src/platform/sound.types';
import { type AdhanProgress, playAdhan } from './play-adhan';

const NOW = Date.parse('2026-03-03T17:45:00Z');
const DHUHR_MS = 248_080;

/** A phone whose sounds are moved on by hand; without `length` it can't open any. */
function phone(length: number | null = DHUHR_MS + 500) {
  const calls: string[] = [];
  let notify: (status: SoundStatus) => void;
  const openSound: OpenSound = (source, listener) => {
    if (length === null) throw new Error('no such sound');
    notify = listener;
    calls.push(`open ${source}`);
    return {
      play: () => void calls.push('play'),
      pause: () => {
        calls.push('pause');
        throw new Error('gone');
      },
      seek: async (ms) => void calls.push(`seek ${ms}`),
      release: () => void calls.push('release'),
    };
  };
  const status = (positionMs: number, finished = false) =>
    notify({ loaded: true, durationMs: length ?? 0, positionMs, finished });
  return { openSound, calls, status };
}

function play(openSound: OpenSound, { dua = 'show' as DuaMode, sinceMs = 0 } = {}) {
  const moments: AdhanProgress[] = [];
  const done = vi.fn();
  const call = { prayer: 'dhuhr', firedAt: NOW - sinceMs } as const;
  const notify = (moment: AdhanProgress) => void moments.push(moment);
  const stop = playAdhan(call, { dua, duaSource: 'dua', openSound, notify, done });
  return { moments, done, stop };
}

beforeEach(() => vi.useFakeTimers({ now: NOW }));
afterEach(() => vi.useRealTimers());

test.each([
  [1500, []],
  [60_000, ['seek 60000']],
  [DHUHR_MS - 1000, []],
])('%i ms after its notice the adhan is joined where it is', async (sinceMs, seeks) => {
  const { openSound, calls, status } = phone();
  const { moments } = play(openSound, { sinceMs });
  status(0);
  status(0);
  await vi.advanceTimersByTimeAsync(0);
  expect(calls).toEqual(['open adhan_standard', ...seeks, 'play']);
  status(60_000);
  expect(moments.at(-1)).toEqual({ phase: 'adhan', positionMs: 60_000 });
});

test('stopped while it still looks for its place, it never sounds', async () => {
  const { openSound, calls, status } = phone();
  const { stop } = play(openSound, { sinceMs: 60_000 });
  status(0);
  stop();
  await vi.advanceTimersByTimeAsync(0);
  expect(calls.slice(1)).toEqual(['seek 60000', 'pause', 'release']);
});

test.each([
  ['off', 1500],
  ['show', 45_000],
] as const)('with the dua on "%s" all is over after %i ms', async (dua, ms) => {
  const { openSound, calls, status } = phone();
  const { moments, done } = play(openSound, { dua });
  status(0);
  status(DHUHR_MS, true);
  expect(calls.slice(2)).toEqual(['pause', 'release']);
  expect(moments).toEqual([{ phase: 'dua', positionMs: null }]);
  vi.advanceTimersByTime(ms - 1);
  expect(done).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(done).toHaveBeenCalledOnce();
});

test('the dua is recited line by line, and then stays for a while', () => {
  const { openSound, calls, status } = phone();
  const { moments, done } = play(openSound, { dua: 'play' });
  status(0);
  status(DHUHR_MS, true);
  status(0);
  for (const positionMs of [900, 1000, 6000]) status(positionMs);
  status(17_500, true);
  expect(calls).toEqual(
    ['adhan_standard', 'dua'].flatMap((name) => [`open ${name}`, 'play', 'pause', 'release']),
  );
  expect(moments).toEqual([null, 900, 6000, null].map((positionMs) => ({ phase: 'dua', positionMs })));
  vi.advanceTimersByTime(15_000);
  expect(done).toHaveBeenCalledOnce();
});

test('where no sound can be opened the words go on in silence, and can be stopped', () => {
  const { moments, done, stop } = play(phone(null).openSound, { dua: 'play', sinceMs: 60_000 });
  vi.advanceTimersByTime(5000);
  expect(moments).toEqual([
    { phase: 'adhan', positionMs: 60_100 },
    { phase: 'adhan', positionMs: 63_300 },
  ]);
  vi.advanceTimersByTime(DHUHR_MS - 64_000);
  expect(moments.at(-1)).toEqual({ phase: 'dua', positionMs: null });
  stop();
  vi.advanceTimersByTime(60_000);
  expect(done).not.toHaveBeenCalled();
});
