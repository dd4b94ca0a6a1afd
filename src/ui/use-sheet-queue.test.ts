// @vitest-environment jsdom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useSheetQueue } from './use-sheet-queue';

afterEach(cleanup);

const [goneA, goneB] = [vi.fn(), vi.fn()];

/** Two sheets, of which the opening one renders first: the order must not matter. */
function twoSheets() {
  goneA.mockClear();
  goneB.mockClear();
  const { result, rerender, unmount } = renderHook(
    ({ a, b }: { a: boolean; b: boolean }) => {
      const second = useSheetQueue(b, goneB);
      return { first: useSheetQueue(a, goneA), second };
    },
    { initialProps: { a: true, b: false } },
  );
  const shown = () => [result.current.first.shown, result.current.second.shown];
  return {
    shown,
    set: (a: boolean, b: boolean) => {
      rerender({ a, b });
      return shown();
    },
    slideOut: () => {
      act(() => result.current.first.gone());
      return shown();
    },
    unmount,
  };
}

test('a sheet waits until the one that closes has gone', () => {
  const sheets = twoSheets();
  expect(sheets.shown()).toEqual([true, false]);
  expect(sheets.set(false, true)).toEqual([true, false]);
  expect(goneA).not.toHaveBeenCalled();
  expect(sheets.slideOut()).toEqual([false, true]);
  expect(goneA).toHaveBeenCalledTimes(1);
});

test('a sheet that opens over another shows at once', () => {
  expect(twoSheets().set(true, true)).toEqual([true, true]);
});

test('a sheet that turns back holds nobody up, and has never gone', () => {
  const sheets = twoSheets();
  sheets.set(false, true);
  expect(sheets.set(true, true)).toEqual([true, true]);
  expect(sheets.slideOut()).toEqual([true, true]); // from an interrupted animation
  expect(goneA).not.toHaveBeenCalled();
});

test('a sheet closed while it waits never shows', () => {
  const sheets = twoSheets();
  sheets.set(false, true);
  sheets.set(false, false);
  expect(sheets.slideOut()).toEqual([false, false]);
  expect(goneB).not.toHaveBeenCalled();
});

test('an owner that goes away with its leaving sheet lets the next one show', () => {
  const waiting = renderHook(({ open }) => useSheetQueue(open), { initialProps: { open: false } });
  const sheets = twoSheets();
  sheets.set(false, false);
  waiting.rerender({ open: true });
  expect(waiting.result.current.shown).toBe(false);
  act(() => sheets.unmount());
  expect(waiting.result.current.shown).toBe(true);
});
