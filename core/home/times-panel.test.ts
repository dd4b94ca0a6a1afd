import { expect, test } from 'vitest';
import {
  foldRelease,
  foldShare,
  pageDrag,
  pagePos,
  pageRelease,
  TIMES_TABLET_WIDTH,
  timesFrame,
  timesTouch,
} from './times-panel';

test.each([
  [11, 11, true, null],
  [12, 0, true, 'page'],
  [-20, 5, false, 'page'],
  [12, 12, true, 'fold'],
  [12, 12, false, 'list'],
  [0, -30, true, 'list'],
])('a drag by %i, %i, at the top of its list: %s, is for: %s', (dx, dy, atTop, owner) => {
  expect(timesTouch(dx, dy, atTop)).toBe(owner);
});

test('the pages follow a drag by one page at most, and less past the ends', () => {
  expect(pageDrag(80, 3, 7, 400)).toBe(80);
  expect(pageDrag(-500, 3, 7, 400)).toBe(-400);
  expect(pageDrag(80, 0, 7, 400)).toBe(24);
  expect(pageDrag(-80, 6, 7, 400)).toBe(-24);
  expect(pagePos(2, -200, 7, 400)).toBe(2.5);
  expect(pagePos(0, 100, 7, 400)).toBeCloseTo(-0.075);
  expect(pagePos(2, -200, 7, 0)).toBe(2); // not laid out yet
});

test.each([
  [-89, 0, 2, 3],
  [-88, 0, 2, 2],
  [-40, -0.6, 2, 3],
  [-200, 0.6, 2, 1], // thrown back
  [-40, -0.5, 2, 2],
  [200, 0, 0, 0],
  [-200, -2, 6, 6],
])('dragged by %i at %d px/ms from day %i, the pages land on day %i', (dx, vx, page, lands) => {
  expect(pageRelease(dx, vx, page, 7, 400)).toBe(lands);
});

test.each([
  [121, 0, true],
  [120, 0, false],
  [21, 0.6, true],
  [20, 0.9, false],
  [-50, 2, false],
  [200, -1, true],
])('let go %i px down at %d px/ms, a panel of 600 px folds: %s', (dy, vy, folds) => {
  expect(foldRelease(dy, vy, 600)).toBe(folds);
});

test('the panel is unfolded by what the drag leaves of it', () => {
  expect([150, -40, 700].map((dy) => foldShare(dy, 600))).toEqual([0.75, 1, 0]);
  expect(foldShare(150, 0)).toBe(1);
});

test('the panel stands between the status bar and the tab bar, on a tablet no wider than it reads well', () => {
  const phone = { insetTop: 24, foot: 70, tablet: false, height: 800, fontScale: 1 };
  expect(timesFrame(phone)).toEqual({ top: 32, bottom: 54, full: true, compact: false });
  expect(timesFrame({ ...phone, foot: 10 }).bottom).toBe(0);
  expect(timesFrame({ ...phone, tablet: true })).toMatchObject({ maxWidth: TIMES_TABLET_WIDTH, full: false });
});

test.each([
  [606, 1, 1, false],
  [605, 1, 1, true],
  [605, 0.85, 1, true], // small texts don't make room
  [800, 1.3, 1.15, false],
  [740, 1.3, 1.15, true],
  [766, 2, 1, false], // no text grows further than half as large again
  [765, 2, 1, true],
])('on %i px, with texts %d × %d as large, it is compact: %s', (height, fontScale, textSize, compact) => {
  const home = { insetTop: 24, foot: 70, tablet: false, height, fontScale, textSize };
  expect(timesFrame(home).compact).toBe(compact);
});
