// @vitest-environment jsdom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { StageKind } from '@/core/document/terms';
import { useCarousel } from './use-carousel';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

/** A stage whose settings can be refused, as on a full phone. */
async function stage(kinds: StageKind[], chosen: StageKind, saves = true) {
  const saved = vi.fn((kind: StageKind) => {
    if (saves) chosen = kind;
    return saves;
  });
  const { result, rerender } = renderHook(
    (props: { kinds: StageKind[] }) =>
      useCarousel(props.kinds, Math.max(0, props.kinds.indexOf(chosen)), saved),
    { initialProps: { kinds } },
  );
  await pass(50);
  return {
    saved,
    at: () => result.current.pos.value,
    next: () => act(() => result.current.next()),
    flick: (dx: number, vx: number) =>
      act(() => {
        result.current.grab();
        result.current.drag(dx, 400);
        result.current.release(vx);
      }),
    show: async (now: StageKind[], kind = chosen) => {
      chosen = kind;
      rerender({ kinds: now });
      await pass(50);
    },
  };
}

test('the stage goes round, and rests among its worlds', async () => {
  const { next, at, saved, flick } = await stage(['prayer', 'ayah'], 'ayah');
  next();
  await pass(200);
  expect(at()).toBeGreaterThan(1);
  expect(saved).not.toHaveBeenCalled();
  await pass(400);
  expect(saved).toHaveBeenLastCalledWith('prayer');
  expect(at()).toBe(0);
  flick(60, 0.5);
  await pass(500);
  expect(saved).toHaveBeenLastCalledWith('ayah');
  expect(at()).toBe(1);
});

test('flicks that follow each other never lead out of the rounds', async () => {
  const { flick, at, saved } = await stage(['prayer', 'ayah'], 'prayer');
  for (let count = 0; count < 9; count += 1) {
    flick(-300, -1);
    await pass(100);
    expect(at()).toBeLessThan(3);
  }
  expect(saved).not.toHaveBeenCalled(); // each new touch takes over before the last turn has landed
  await pass(500);
  expect(saved).toHaveBeenCalledTimes(1);
});

test('a world that leaves in the middle of a turn gives way to the prayer', async () => {
  const { next, show, at, saved } = await stage(['prayer', 'ayah', 'falak'], 'ayah');
  next();
  await show(['prayer', 'ayah']);
  await pass(500);
  expect(saved).toHaveBeenLastCalledWith('prayer');
  expect(at()).toBe(0);
});

test('a choice that could not be saved turns back', async () => {
  const { next, at } = await stage(['prayer', 'ayah'], 'prayer', false);
  next();
  await pass(600);
  expect(at()).toBe(0);
});

test('a world chosen elsewhere shows at once', async () => {
  const { show, at } = await stage(['prayer', 'ayah', 'names'], 'prayer');
  await show(['prayer', 'ayah', 'names'], 'names');
  expect(at()).toBe(2);
});
