import { describe, expect, test } from 'vitest';
import {
  DISTANCE,
  GROUND_SCALE,
  landing,
  litMode,
  sheetRest,
  sideDrag,
  sideLanding,
  stageAway,
  stageDrag,
  stageDraws,
  stageLanding,
  stageTouchWay,
  TURN_DECIDE,
  turnCurve,
} from './turn';

describe('a turn curve', () => {
  test('repeats the table through five rounds', () => {
    const { inputRange, outputRange } = turnCurve(3, 1, DISTANCE);
    expect(inputRange).toEqual(Array.from({ length: 15 }, (_, at) => at - 6));
    expect(outputRange).toEqual(Array.from({ length: 15 }, (_, at) => 1 - (at % 3)));
  });

  test('brings the other world of a pair to both sides at once', () => {
    const { inputRange, outputRange } = turnCurve(2, 0, DISTANCE);
    expect(inputRange.slice(0, 5)).toEqual([-5, -4, -3, -3 + 0.0005, -2]);
    expect(outputRange.slice(0, 5)).toEqual([1, 0, -1, 1, 0]);
    expect(inputRange.every((at, place) => place === 0 || at > inputRange[place - 1])).toBe(true);
  });

  test('leaves a world without company alone', () => {
    expect(turnCurve(1, 0, GROUND_SCALE)).toEqual({ inputRange: [0, 1], outputRange: [1, 1] });
    expect(turnCurve(3, 0, []).outputRange).toEqual([0, 0]);
  });
});

test('a world is drawn near its place, and between one and two steps away as it was', () => {
  expect(stageAway(3.9, 0, 4)).toBeCloseTo(0.1);
  expect(stageAway(0.5, 0, 1)).toBe(0);
  const drawn = (away: number) => [stageDraws(false, away), stageDraws(true, away)];
  expect([1, 1.5, 2].map(drawn)).toEqual([
    [true, true],
    [false, true],
    [false, false],
  ]);
});

test.each([
  [11, -11, null],
  [12, 12, 'upright'],
  [-13, 5, 'across'],
  [0, -12, 'upright'],
])('a touch that moved by %i, %i goes: %s', (dx, dy, way) => {
  expect(stageTouchWay(dx, dy, TURN_DECIDE)).toBe(way);
});

test('a drag moves the carousel by one world at most', () => {
  expect(stageDrag(2, -100, 400)).toBe(2.25);
  expect(stageDrag(2, -500, 400)).toBe(3);
  expect(stageDrag(2, -100, 0)).toBe(2);
});

test.each([
  ['a short flick turns', 2, -60, -0.5, 3],
  ['a short slow drag falls back', 2, -60, -0.2, 2],
  ['a flick back leaves a drag past the half alone', 2, -250, 0.5, 3],
  ['the limit itself is no flick', 2, -60, -0.35, 2],
  ['back from the first', 0, 250, 0, -1],
  ['caught in mid-turn, it lands beside the nearest', 2.4, -500, -1, 3],
])('%s', (_, start, dx, vx, lands) => {
  expect(stageLanding(start, dx, 400, vx)).toBe(lands);
});

test('a pager gives a little at its ends and lands within them', () => {
  expect(sideDrag(0, 100, 400, 2)).toBeCloseTo(-0.045);
  expect(sideDrag(2, -100, 400, 2)).toBeCloseTo(2.045);
  expect(sideDrag(1, -100, 400, 2)).toBe(1.25);
  expect(sideLanding(2, -300, 400, -1, 2)).toBe(2);
  expect(sideLanding(0, 300, 400, 1, 2)).toBe(0);
});

test('the lit dot goes round with the carousel', () => {
  expect([-0.6, 1.4, 1.6, 2.5, 3.5].map((position) => litMode(position, 4))).toEqual([3, 1, 2, 3, 0]);
  expect(litMode(5, 1)).toBe(0);
});

test('a turn lands on its world, or on the first when that one has left', () => {
  const before = ['prayer', 'ayah', 'falak'];
  expect(landing(before, -2, ['prayer', 'season', 'ayah'])).toEqual({ kind: 'ayah', index: 2 });
  expect(landing(before, 2, ['prayer', 'ayah'])).toEqual({ kind: 'prayer', index: 0 });
  expect(landing(before, 1, [])).toEqual({ kind: undefined, index: 0 });
});

test.each([
  [339, 'open', 0],
  [340, 'open', 400],
  [200, 'closed', 0],
  [201, 'closed', 400],
] as const)('let go at %i of 400 px from %s, a sheet rests at %i', (lift, from, rest) => {
  expect(sheetRest(lift, 400, from)).toBe(rest);
});
