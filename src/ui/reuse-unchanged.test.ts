import { expect, test } from 'vitest';
import { reuseUnchanged } from './reuse-unchanged';

const day = (minute: number) => ({
  at: new Date(2027, 0, 1, 5, minute),
  fajr: new Date(2027, 0, 1, 6),
  slots: [
    { name: 'Fajr', past: minute > 30 },
    { name: 'Dhuhr', past: false },
  ],
  fast: null as null | { day: number },
});

test('only what has changed is another record', () => {
  const before = day(1);
  expect(reuseUnchanged(before, day(1))).toBe(before);

  const later = reuseUnchanged(before, day(2));
  expect(later).toEqual(day(2));
  expect(later.slots).toBe(before.slots);
  expect(later.fajr).toBe(before.fajr);

  const past = reuseUnchanged(before, day(31));
  expect(past).toEqual(day(31));
  expect(past.slots[0]).not.toBe(before.slots[0]);
  expect(past.slots[1]).toBe(before.slots[1]);
});

test.each<[unknown, unknown]>([
  [{ a: undefined }, { b: undefined }],
  [{ a: 1, b: 2 }, { a: 1 }],
  [[1], { 0: 1 }],
  [[1, 2], [1]],
  [null, { a: 1 }],
  [new Date(5), { a: 1 }],
  [{}, new Date(5)],
])('%j never stands for %j', (before, next) => {
  expect(reuseUnchanged(before, next)).toEqual(next);
  expect(reuseUnchanged(before, next)).not.toBe(before);
});
