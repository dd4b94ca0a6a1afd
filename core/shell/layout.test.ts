import { expect, test } from 'vitest';
import { columnRoom, islandRoom, islandSide, layoutOf, listDetail, sideRoom } from './layout';

test.each([
  [700, 700, 'tablet', false, false],
  [899, 600, 'phone', true, false],
  [899, 599, 'phone', false, false],
  [900, 300, 'phone', true, true],
  [1200, 699, 'phone', true, false],
  [844, 390, 'phone', false, true],
])('%i × %i is a %s, wide %s, compact %s', (width, height, kind, wide, compact) => {
  expect(layoutOf(width, height)).toMatchObject({ kind, wide, compact });
});

test.each([
  [1280, 800, { list: 512, reader: 768 }],
  [1024, 768, { list: 410, reader: 614 }],
  [1194, 834, { list: 478, reader: 716 }],
  [1200, 699, null],
  [800, 1280, null],
])('list and reader in %i × %i', (width, height, split) => {
  expect(listDetail(width, height)).toEqual(split);
});

test('a reading column is centred, and never touches the edge', () => {
  expect(layoutOf(412, 915).readingPad(1000)).toBe(16);
  expect(layoutOf(1280, 800).readingPad(1000)).toBe(140);
  expect(layoutOf(640, 360).readingPad(600, 24)).toBe(24);
});

test('without an island the insets are the room', () => {
  const insets = { left: 24, right: 12 };
  expect(islandSide('android', { height: 900 }, insets)).toBeNull();
  expect(islandSide('ios', { height: 479 }, { left: 47, right: 0 })).toBeNull();
  expect(islandSide('ios', { height: 600 }, { left: 0.5, right: 0 })).toBeNull();
  expect(sideRoom(null, insets, 500)).toEqual(insets);
  expect(columnRoom(null, insets)).toEqual(insets);
  expect(islandRoom(null, insets, 10, { x: 20, width: 300 }, 844)).toEqual({ left: 4, right: 0 });
});

test('an island takes room in its band alone', () => {
  const insets = { left: 47, right: 0 };
  const island = islandSide('ios', { height: 600 }, insets);
  expect(island).toBe('left');
  expect(sideRoom(island, insets, 159)).toEqual({ left: 47, right: 0 });
  expect(sideRoom(island, insets, 160)).toEqual({ left: 0, right: 0 });
  expect(columnRoom(island, insets)).toEqual({ left: 0, right: 0 });
  expect(islandRoom(island, insets, 10, { x: 20, width: 300 }, 844)).toEqual({ left: 27, right: 0 });
});
