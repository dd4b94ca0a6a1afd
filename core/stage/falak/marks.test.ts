import { expect, test } from 'vitest';
import { dialFit, highestLabel } from './marks';
import { FALAK } from './render';

test.each([
  [390, 844],
  [390, 700],
  [820, 1180],
  [1280, 800],
])('on a stage of %i by %i no name stands in the header', (w, h) => {
  const top = 90;
  expect(highestLabel(FALAK, dialFit(FALAK, { w, h }, top, 120, 196))).toBeGreaterThan(top - 2);
});
