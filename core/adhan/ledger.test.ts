import { expect, test } from 'vitest';
import { FiredLedger } from './ledger';

function storeWith(text: string | null) {
  const values = new Map(text === null ? [] : [['velmo.fired', text]]);
  return {
    get: (key: string) => values.get(key) ?? null,
    set: (key: string, value: string) => void values.set(key, value),
  };
}

test('an adhan that has sounded is remembered for three days, across restarts', () => {
  const store = storeWith('["2025-03-06:isha", 1, "2025-03-07:fajr", null]');
  const ledger = new FiredLedger(store);
  expect(ledger.has('2025-03-06:isha')).toBe(true);
  ledger.add('2025-03-10:fajr', '2025-03-10');
  ledger.add('2025-03-10:fajr', '2025-03-10');
  expect(new FiredLedger(store).all()).toEqual(['2025-03-07:fajr', '2025-03-10:fajr']);
});

test('a store that fails costs nothing but the memory', () => {
  for (const text of [null, '{', '{"a": 1}']) expect(new FiredLedger(storeWith(text)).all()).toEqual([]);
  const broken = () => {
    throw new Error('disk full');
  };
  const ledger = new FiredLedger({ get: broken, set: broken });
  ledger.add('2025-03-10:fajr', '2025-03-10');
  expect(ledger.has('2025-03-10:fajr')).toBe(true);
});
