import * as v from 'valibot';
import { expect, test } from 'vitest';
import {
  civilDate,
  integerBetween,
  listOf,
  minuteOfDay,
  oneOf,
  optional,
  orNull,
  record,
  roundedBetween,
} from './fields';

const entry = record({
  minute: minuteOfDay,
  day: orNull(civilDate),
  size: oneOf([10, 20], 20),
  note: optional(v.string()),
});

test('a field that fails falls back alone, an entry without its needed field goes alone', () => {
  const stored = [
    { minute: 1439.4, day: '2026-02-18', size: 10, note: 'a', more: 1 },
    { minute: 0, day: '2026-2-18', size: '10', note: 5 },
    { minute: 1439.6 },
    { day: '2026-02-18' },
    null,
  ];
  expect(v.parse(listOf(entry), stored)).toStrictEqual([
    { minute: 1439, day: '2026-02-18', size: 10, note: 'a' },
    { minute: 0, day: null, size: 20 },
  ]);
  expect(v.parse(listOf(entry), { 0: stored[0] })).toEqual([]);
  expect(v.parse(record({ list: listOf(entry) }), {})).toEqual({ list: [] });
});

test.each([
  [roundedBetween(0, 90), 12.6, 13],
  [roundedBetween(0, 90), 90.2, null],
  [roundedBetween(0, 90), '12', null],
  [roundedBetween(0, 90), Number.NaN, null],
  [integerBetween(0, 90), 12.6, null],
  [integerBetween(0, 90), 90, 90],
])('numbers %#', (field, stored, kept) => {
  expect(v.parse(orNull(field), stored)).toBe(kept);
});
