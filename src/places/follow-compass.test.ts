import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type CompassReading, WAIT_MS } from '@/core/places/compass';
import type { Compass, Heading } from '@/src/platform/compass.types';
import { followCompass } from './follow-compass';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A compass in the hand of the test, and what the screen was told of it. */
function follow({ allowed = true, watch }: { allowed?: boolean; watch?: Compass['watch'] } = {}) {
  const told: CompassReading[] = [];
  const unwatch = vi.fn();
  let notify: (heading: Heading) => void = () => {};
  const stop = followCompass(
    {
      allowed: async () => allowed,
      watch:
        watch ??
        (async (listener) => {
          notify = listener;
          return unwatch;
        }),
    },
    (reading) => told.push(reading),
  );
  const turnTo = (degrees: number) => notify({ degrees, accuracy: 3, trueNorth: true });
  return { told, unwatch, stop, turnTo, now: () => told.at(-1) };
}

const headings = (told: CompassReading[]) =>
  told.flatMap((each) => (each.state === 'live' ? each.heading : []));

test('a phone that reports one turn and is then held still ends at its true heading', async () => {
  const { told, turnTo, now } = follow();
  await vi.advanceTimersByTimeAsync(0);
  expect(told).toEqual([{ state: 'starting' }]);
  turnTo(350);
  expect(now()).toMatchObject({ state: 'live', heading: 350 });
  turnTo(10);
  await vi.advanceTimersByTimeAsync(2000);
  expect(now()).toMatchObject({ heading: 10 });
  expect(headings(told).every((heading) => heading >= 350 || heading <= 10)).toBe(true);
  const { length } = told;
  await vi.advanceTimersByTimeAsync(WAIT_MS);
  expect(told).toHaveLength(length); // at rest nothing is drawn, and the wait changes nothing
});

test('a compass that doesn’t answer is reported, and still works if it answers later', async () => {
  const { turnTo, now } = follow();
  await vi.advanceTimersByTimeAsync(WAIT_MS);
  expect(now()).toEqual({ state: 'waiting' });
  turnTo(90);
  expect(now()).toMatchObject({ state: 'live', heading: 90 });
});

test.each([
  ['not allowed', { allowed: false }, 'permission'],
  ['absent', { watch: async () => null }, 'none'],
  ['broken', { watch: () => Promise.reject(new Error('no sensor')) }, 'none'],
])('a compass that is %s', async (_, phone, state) => {
  const { now } = follow(phone);
  await vi.advanceTimersByTimeAsync(2 * WAIT_MS);
  expect(now()).toEqual({ state });
});

test('once the screen is left nothing more is reported, and a compass that starts late is stopped', async () => {
  const seen = follow();
  await vi.advanceTimersByTimeAsync(0);
  seen.turnTo(0);
  seen.turnTo(90);
  const { length } = seen.told;
  seen.stop();
  seen.turnTo(180);
  await vi.advanceTimersByTimeAsync(WAIT_MS);
  expect(seen.told).toHaveLength(length);
  expect(seen.unwatch).toHaveBeenCalledOnce();

  const unwatch = vi.fn();
  const late = follow({ watch: () => new Promise((up) => setTimeout(() => up(unwatch), 100)) });
  await vi.advanceTimersByTimeAsync(50);
  late.stop();
  await vi.advanceTimersByTimeAsync(100);
  expect(unwatch).toHaveBeenCalledOnce();
});
