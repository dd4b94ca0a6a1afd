import { expect, test } from 'vitest';
import { cityLabel } from '@/core/places/cities';
import { guessCities } from '@/core/places/near-spelling';
import { CITIES } from '@/core/places/sample';

test.each([
  ['Sao Pualo', 'São Paulo, BR'],
  ['Londn', 'London, England'],
  ['istambul', 'Istanbul, TR'],
  ['Tromso', 'Tromsø, NO'],
  ['Madinah', 'Medina, Medina Region'],
  ['Makkah', 'Mecca, Mecca Region'],
  ['London, UK', 'London, England'],
  ['krachi pakistan', 'Karachi, Sindh'],
  ['qqq', undefined],
  ['zzzzzz', undefined],
])('"%s" means %s', (typed, meant) => {
  const [first] = guessCities(CITIES, typed, 50);
  expect(first && cityLabel(first)).toBe(meant);
});
