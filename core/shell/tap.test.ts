import { expect, test } from 'vitest';
import { isTap, onceGate } from './tap';

const start = { x: 100, y: 100, at: 1000 };

test.each([
  [{ x: 111, y: 89, at: 1599 }, true],
  [{ x: 112, y: 100, at: 1100 }, false],
  [{ x: 100, y: 88, at: 1100 }, false],
  [{ x: 100, y: 100, at: 1600 }, false], // a hold
])('a touch that ends at %o is a tap: %s', (end, tap) => {
  expect(isTap(start, end)).toBe(tap);
  expect(isTap(null, end)).toBe(false);
});

test('a button answers again 400 ms after its last tap', () => {
  const gate = onceGate();
  expect([0, 350, 399, 400, 799, 850].map(gate)).toEqual([true, false, false, true, false, true]);
});
