import { expect, test } from 'vitest';
import { sheetCloses, sheetDragOwner, sheetOffset, veilShare } from './sheet';

test.each([
  ['not far enough to tell', 3, 11, true, 0, null],
  ['down', 3, 12, true, 0, 'sheet'],
  ['diagonal', 20, 20, false, 0, 'other'],
  ['up, on the grip', 0, -12, false, 0, 'other'],
  ['down on a body at its top', 0, 20, true, 1, 'sheet'],
  ['down on a scrolled body', 0, 20, true, 1.5, 'other'],
  ['down on the grip over a scrolled body', 0, 20, false, 300, 'sheet'],
] as const)('a drag %s', (_, dx, dy, onBody, offset, owner) => {
  expect(sheetDragOwner(dx, dy, onBody, offset)).toBe(owner);
});

test.each([
  [80, 0, 0, false], // not laid out yet: a fifth of 400
  [81, 0, 0, true],
  [70, 0, 300, false],
  [71, 0, 300, true],
  [120, 0, 600, false],
  [121, 0, 600, true],
  [21, 0.6, 600, true], // a flick
  [20, 0.6, 600, false],
  [60, 0.55, 600, false],
])('released after %i px at %d px/ms on a panel of %i px, it closes: %s', (dy, vy, height, closes) => {
  expect(sheetCloses(dy, vy, height)).toBe(closes);
});

test('panel and veil follow the rise and the pull', () => {
  expect(sheetOffset(0, 0, 0, 844)).toBe(844);
  expect(sheetOffset(1, 50, 500, 844)).toBe(50);
  expect(sheetOffset(1, -50, 500, 844)).toBe(0);
  expect(veilShare(1, 0, 500)).toBe(1);
  expect(veilShare(0.5, 0, 500)).toBe(0.5);
  expect(veilShare(1, 250, 500)).toBe(0.5);
  expect(veilShare(1, 600, 500)).toBe(0);
});
