import { expect, test } from 'vitest';
import { moonShape } from './moon';

test.each([
  [0, 'M0,-100 A100,100 0 0 1 0,100 A99.43,100 0 0 0 0,-100Z', 0, true],
  [8, 'M0,-100 A100,100 0 0 1 0,100 A2.5,100 0 0 1 0,-100Z', 0.51, true],
  [22, 'M0,-100 A100,100 0 0 0 0,100 A13.73,100 0 0 0 0,-100Z', 0.57, false],
  [31, 'M0,-100 A100,100 0 0 0 0,100 A100,100 0 0 1 0,-100Z', 0, false],
])('the moon of day %i', (day, path, lit, waxing) => {
  const shape = moonShape(day);
  expect(shape).toMatchObject({ path, waxing });
  expect(shape.lit).toBeCloseTo(lit, 2);
});
