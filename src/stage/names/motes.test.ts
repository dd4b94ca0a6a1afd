import { expect, test } from 'vitest';
import { BURST, DRIFTING } from './motes';

test('the motes are strewn the same way everywhere', () => {
  const near = (...numbers: number[]) => numbers.map((each) => expect.closeTo(each, 1));
  const [{ x, y, size, opacity, dx, dy }] = DRIFTING;
  expect([x, y, size, opacity, dx, dy]).toEqual(near(0.208, 0.269, 4.08, 0.937, -13.6, -73.3));
  const [mote] = BURST;
  expect([mote.x, mote.y, mote.size, mote.dx, mote.dy]).toEqual(near(0.366, 0.524, 4.86, 16.6, -79.1));
});
