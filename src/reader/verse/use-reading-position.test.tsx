// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useMeasuredList } from './use-measured-list';
import { useReadingPosition } from './use-reading-position';
import type { Rows } from './use-rows';

vi.mock('@/src/platform/after-layout', () => vi.importActual('../../platform/after-layout.ts'));

const READ = 50;

/**
 * A list of equally high rows as Android draws it: first it does the scrolls, then the new layout, and then it moves by
 * as much as the row that is read has moved. The app hears of that later. As long as it isn't paused, it grows above.
 */
function androidList() {
  const scrolls: number[] = [];
  const frames: (() => void)[] = [];
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => frames.push(run));
  let laidOut = { above: 0, height: 100 };
  let drawn = laidOut;
  let offset = READ * drawn.height;
  let known = offset;
  let isPaused = false;
  const topOf = (row: number, { above, height } = laidOut) => above + row * height;
  const boxed = (top: () => number, height: () => number) => ({
    getBoundingClientRect: () => ({ top: top(), bottom: top() + height(), height: height(), width: 390 }),
  });
  const element = (row: number) => {
    const part = boxed(
      () => topOf(row) - known,
      () => laidOut.height,
    );
    return { ...part, firstElementChild: { children: [part] } };
  };
  const content = boxed(
    () => -known,
    () => topOf(101),
  );
  return {
    rows: {
      elements: new Map(Array.from({ length: 101 }, (_, row) => [row, element(row)])),
      pause: () => {
        isPaused = true;
      },
      ...{ from: 1, to: 100, epoch: 0 },
    } as unknown as Rows,
    frame: boxed(
      () => 0,
      () => 800,
    ),
    list: { getInnerViewRef: () => content, scrollTo: ({ y }: { y: number }) => scrolls.push(y) },
    seen: () => topOf(READ, drawn) - offset,
    layOut(height: number) {
      laidOut = { ...laidOut, height };
    },
    draw() {
      for (const y of scrolls.splice(0)) offset = y;
      offset += topOf(READ) - topOf(READ, drawn);
      drawn = laidOut;
      if (!isPaused) laidOut = { ...laidOut, above: laidOut.above + 600 };
      for (const run of frames.splice(0)) run();
      known = offset;
    },
  };
}

test('the ayah that is read stays in its place when its translation is hidden', () => {
  const { rows, frame, list, seen, layOut, draw } = androidList();
  const reading = { cursor: 0, heard: { ayah: 0 }, following: false, width: 390 };
  const { rerender } = renderHook(
    (text) => {
      const measured = useMeasuredList(0, 0, rows);
      Object.assign(measured.frameRef, { current: frame });
      Object.assign(measured.listRef, { current: list });
      useReadingPosition(rows, measured, { ...reading, text });
    },
    { initialProps: 'with its translation' },
  );
  draw();
  rows.from = 0; // one of the ayahs that are added above
  rerender('with its translation');
  layOut(60);
  rerender('alone');
  for (let frames = 0; frames < 4; frames += 1) draw();
  expect(seen()).toBe(0);
});
