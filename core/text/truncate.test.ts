import { expect, test } from 'vitest';
import { truncateName } from './truncate';

test.each([
  ['East London Mosque', 'East London Mosque'],
  ['East London Mosque and London Muslim Centre', 'East London Mosque and London Muslim'],
  ['Islamic Society of Greater Wherever, Campus', 'Islamic Society of Greater Wherever'],
  ['Islamic Society of Wherever (Main) & Campus', 'Islamic Society of Wherever (Main)'],
  ['m'.repeat(50), 'm'.repeat(40)],
])('the name "%s" ends at a word', (name, kept) => {
  expect(truncateName(name, 40)).toBe(kept);
});
