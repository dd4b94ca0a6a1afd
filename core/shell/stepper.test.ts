import { expect, test } from 'vitest';
import { holdPace, isLongRange, stepValue } from './stepper';

test.each([
  [20.26, 14, 40, 0.5, 20.5],
  [20.24, 14, 40, 0.5, 20],
  [20.25, 14, 40, 0.5, 20.5], // halves go up
  [3, 14, 40, 0.5, 14],
  [99, 14, 40, 0.5, 40],
  [0.1 + 0.2, 0, 1, 0.1, 0.3],
  [0.12345, 0, 1, 0, 0.123], // no grid
  [7, 5, 5, 1, 5],
])('%d between %d and %d in steps of %d is %d', (wanted, min, max, step, value) => {
  expect(stepValue(wanted, min, max, step)).toBe(value);
});

test.each([
  [1, 604, undefined, true],
  [0, 60, undefined, false],
  [0, 30, 0.5, false],
  [0, 30.5, 0.5, true],
  [0, 10, 0, false],
])('from %d to %d in steps of %s is a long range: %s', (min, max, step, long) => {
  expect(isLongRange(min, max, step)).toBe(long);
});

test.each([
  [1499, true, 120, 1],
  [1500, false, 60, 1],
  [2999, true, 60, 1],
  [3000, true, 60, 10],
  [5000, false, 60, 1],
])('held for %i ms over a long range (%s): each %i ms by %i', (held, long, everyMs, stride) => {
  expect(holdPace(held, long)).toEqual({ everyMs, stride });
});
