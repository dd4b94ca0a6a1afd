import { expect, test } from 'vitest';
import { addDays } from '@/core/prayer/civil-date';
import { daysToRamadan, hijriMonthLength, ramadanDayOf, ramadanYearOf } from './ramadan';

// The Umm al-Qura calendar.
test.each([
  [1445, '2024-03-11', 30],
  [1446, '2025-03-01', 29],
  [1447, '2026-02-18', 30],
  [1448, '2027-02-08', 29],
])('Ramadan %i began on %s and had %i days', (year, first, length) => {
  const last = addDays(first, length - 1);
  expect([addDays(first, -1), first, last, addDays(last, 1)].map((date) => ramadanDayOf(date, 0))).toEqual([
    ...[null, 1, length, null],
  ]);
  expect(ramadanYearOf(last, 0)).toBe(year);
  expect([first, last].map((date) => hijriMonthLength(date, 0))).toEqual([length, length]);
  for (const days of [0, 1, 29, 30, 200, 320]) expect(daysToRamadan(addDays(first, -days), 0)).toBe(days);
  expect(daysToRamadan(first, 1)).toBeGreaterThan(300); // seen a day earlier, it is the second already
});
