import { expect, test } from 'vitest';
import { validSlots } from './deck-slots';

test('a card has one slot', () => {
  const valid = (...ids: string[]) => validSlots(ids.map((id) => ({ id })));
  expect([valid('travel', 'eid'), valid('eid', 'eid'), valid('unknown')]).toEqual([true, false, false]);
});
