// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import type { MeasuredList } from './use-measured-list';
import { useReadingPosition } from './use-reading-position';
import type { Rows } from './use-rows';

vi.mock('@/src/platform/after-layout', () => vi.importActual('../../platform/after-layout.ts'));

const READ = 50;

/**
 * A list of equally high rows as Android draws it: first it does the scrolls, then the new layout, and then it moves by
 * as much as the row that is read has moved.
 */
function androidList() {
  const scrolls: number[] = [];
  const frames: (() => void)[] = [];
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => frames.push(run));
  let [drawn, laidOut] = [100, 100];
  let offset = READ * drawn;
  const boxOf = (row: number) => ({
    top: row * laidOut - offset,
    bottom: (row + 1) * laidOut - offset,
    height: laidOut,
  });
  const element = (row: number) => {
    const part = { getBoundingClientRect: () => boxOf(row) };
    return { ...part, firstElementChild: { children: [part] } };
  };
  return {
    boxOf,
    elements: new Map(Array.from({ length: 101 }, (_, row) => [row, element(row)])),
    bringToTop: (y: number) => scrolls.push(offset + y),
    layOut(height: number) {
      laidOut = height;
    },
    draw() {
      for (const y of scrolls.splice(0)) offset = y;
      offset += READ * (laidOut - drawn);
      drawn = laidOut;
      for (const run of frames.splice(0)) run();
    },
  };
}

test('the ayah that is read stays in its place when its translation is hidden', () => {
  const { elements, bringToTop, boxOf, layOut, draw } = androidList();
  const rows = { elements, from: 1, to: 100, epoch: 0 } as unknown as Rows;
  const band = () => ({ top: 0, bottom: 800 });
  const list = { band, width: () => 390, bringToTop } as unknown as MeasuredList;
  const reading = { cursor: 0, heard: { ayah: 0 }, following: false, width: 390 };
  const { rerender } = renderHook((text) => useReadingPosition(rows, list, { ...reading, text }), {
    initialProps: 'with its translation',
  });
  layOut(60);
  rerender('alone');
  for (let frame = 0; frame < 4; frame += 1) draw();
  expect(boxOf(READ).top).toBe(0);
});
