// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useRows } from './use-rows';

test('no ayahs are added above while another screen covers the list, nor while it comes back', () => {
  vi.useFakeTimers();
  let isShown = false;
  const { result } = renderHook(() => useRows({ ayah: 50, n: 0 }, 60, () => isShown));
  const wait = (steps = 20) => {
    for (let step = 0; step < steps; step += 1) act(() => vi.advanceTimersByTime(100));
    return result.current;
  };
  expect(wait()).toMatchObject({ from: 50, to: 60 });
  isShown = true;
  expect(wait(3)).toMatchObject({ from: 50 });
  expect(wait()).toMatchObject({ from: 1, to: 60 });
});

test('while the list is held or scrolled, it grows only below', () => {
  vi.useFakeTimers();
  const { result } = renderHook(() => useRows({ ayah: 50, n: 0 }, 60, () => true));
  act(() => result.current.pause());
  for (let step = 0; step < 6; step += 1) act(() => vi.advanceTimersByTime(100));
  expect(result.current).toMatchObject({ from: 50, to: 60 });
});
