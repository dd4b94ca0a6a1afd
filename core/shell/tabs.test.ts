import { expect, test } from 'vitest';
import { CAPSULE_SPACE, capsuleWidth, HOME_FOOT } from '@/core/other-devices/capsule';
import {
  barsBeside,
  barVeilHeight,
  bottomRoom,
  capsuleLabelScale,
  capsuleTabWidth,
  isBarePlace,
  miniBesideBox,
  miniBesideSlim,
  miniBesideWidth,
  placeOf,
  rowEdges,
} from './tabs';

test('tabs are found by their route', () => {
  expect(placeOf('quran')?.href).toBe('/quran');
  expect(placeOf('calendar')).toBeUndefined();
  expect(['index', 'quran', 'qibla'].map(isBarePlace)).toEqual([true, false, true]);
});

test.each([
  [280, 52, 1.1, 272],
  [320, 56, 1.1, 292],
  [360, 64, 1.3, 332],
  [412, 72, 1.3, 372],
])('in %i points a tab is %i wide, its label grows to %d, the capsule is %i', (width, tab, scale, all) => {
  expect(capsuleTabWidth(width)).toBe(tab);
  expect(capsuleLabelScale(tab)).toBe(scale);
  expect(capsuleWidth(width)).toBe(all);
});

test.each([
  ['a phone on its side', 915, [0, 0], 573, true, false],
  ['a small phone', 640, [0, 0], 298, false, true],
  ['room for a slim player', 700, [48, 48], 262, true, true],
  ['wide insets', 700, [48, 100], 210, false, true],
])('%s: side by side?', (_, width, [start, end], room, beside, slim) => {
  const edges = { start, end };
  expect(miniBesideWidth(width, edges)).toBe(room);
  expect(barsBeside(true, width, edges)).toBe(beside);
  expect(barsBeside(false, width, edges)).toBe(false);
  expect(miniBesideSlim(width, edges)).toBe(slim);
});

test('the player stands beside the capsule, at its end in reading direction', () => {
  expect(miniBesideBox()).toEqual({ start: 328, end: 14, bottom: 19 });
  expect(rowEdges({ left: 24, right: 0 })).toEqual({ start: 24, end: 0 });
  expect(rowEdges({ left: 24, right: 0 }, true)).toEqual({ start: 0, end: 24 });
});

test.each([
  ['no player', false, false, [112, 106, 120], 72],
  ['above the capsule', true, false, [182, 176, 190], 176],
  ['beside the capsule', true, true, [112, 106, 120], 106],
])('room below the content, %s', (_, mini, beside, rooms, veil) => {
  expect((['list', 'home', 'toast'] as const).map((kind) => bottomRoom(mini, kind, beside))).toEqual(rooms);
  expect(barVeilHeight(24, mini, beside)).toBe(veil);
  expect([CAPSULE_SPACE, HOME_FOOT]).toEqual([112, 106]);
});
