import { expect, test } from 'vitest';
import { memoryStorage } from '@/core/stored/in-memory';
import { FiredLedger } from './ledger';

const keptWith = (text: string) =>
  memoryStorage(new Map([['velmo.adhan.played', text]]))('velmo.adhan.played');

test('an adhan that has sounded is remembered for three days, across restarts', () => {
  const kept = keptWith('["2025-03-06:isha", 1, "2025-03-07:fajr", null]');
  const ledger = new FiredLedger(kept);
  expect(ledger.has('2025-03-06:isha')).toBe(true);
  ledger.add('2025-03-10:fajr', '2025-03-10');
  ledger.add('2025-03-10:fajr', '2025-03-10');
  expect(new FiredLedger(kept).all()).toEqual(['2025-03-07:fajr', '2025-03-10:fajr']);
});

test('a store that fails costs nothing but the memory', () => {
  for (const text of ['', '{', '{"a": 1}']) expect(new FiredLedger(keptWith(text)).all()).toEqual([]);
  const ledger = new FiredLedger({ read: () => [], update: () => false });
  ledger.add('2025-03-10:fajr', '2025-03-10');
  expect(ledger.has('2025-03-10:fajr')).toBe(true);
});
