import { expect, test } from 'vitest';
import { FARD, perPrayer } from './terms';

test('a record made for each prayer holds the five in the order of the day', () => {
  expect(Object.entries(perPrayer((prayer) => prayer))).toEqual(FARD.map((prayer) => [prayer, prayer]));
});
