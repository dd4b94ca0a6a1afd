import { expect, test } from 'vitest';
import type { CompassReading } from './compass';
import {
  qiblaBetweenMarks,
  qiblaDialSize,
  qiblaHeadingPoint,
  qiblaHeadingRoom,
  qiblaHeadingShown,
  qiblaLayout,
  qiblaNotes,
  qiblaUnder,
  qiblaUnderNotes,
} from './qibla-layout';

const live = (accuracy: number | null, trueNorth = true): CompassReading => ({
  state: 'live',
  heading: 0,
  accuracy,
  trueNorth,
});

test.each<[CompassReading, string[]]>([
  [{ state: 'permission' }, ['allow']],
  [{ state: 'starting' }, ['waiting']],
  [{ state: 'none' }, ['waiting']],
  [live(null), []],
  [live(2), []],
  [live(1), ['calibrate']],
  [live(0, false), ['calibrate', 'magnetic']],
])('under the dial of %o stands %o', (reading, notes) => {
  expect(qiblaNotes(reading, true)).toEqual(notes);
  expect(qiblaNotes(reading, false)).toEqual([]); // at the Kaaba no compass is needed
});

test('the dial takes the room that the words leave', () => {
  const size = (reading: CompassReading) => {
    const heading = qiblaHeadingRoom(reading.state, true, 800, 32, 100);
    return [heading, qiblaDialSize(400, 800, 32, 100, qiblaUnderNotes(qiblaNotes(reading, true)), heading)];
  };
  expect(size(live(3))).toEqual([38, 360]);
  expect(size(live(1, false))).toEqual([38, 328]);
  expect(size({ state: 'permission' })).toEqual([0, 320]);
  expect(qiblaUnder(true, -1)).toBe(118);
});

test('a low window gives up the row of the heading before the dial', () => {
  const at = (height: number) => {
    const heading = qiblaHeadingRoom('starting', true, height, 32, 120);
    return [heading, qiblaDialSize(360, height, 32, 120, 36, heading)];
  };
  expect(at(600)).toEqual([38, 180]);
  expect(at(599)).toEqual([0, 181]);
});

test('the dial keeps its place when the compass gives up, and stands beside the words in a low window', () => {
  const window = { width: 390, height: 844, top: 8, bottom: 112 };
  const shown = { hasBearing: true, notes: ['waiting'] } as const;
  const starting = qiblaLayout(window, false, { ...shown, state: 'starting' });
  expect(starting).toEqual({ beside: false, size: 350, row: true });
  expect(qiblaLayout(window, false, { ...shown, state: 'none' })).toEqual(starting);

  const turned = { width: 844, height: 390, top: 8, bottom: 112 };
  expect(qiblaLayout(turned, true, { ...shown, state: 'live' })).toEqual({
    beside: true,
    size: 270,
    row: true,
  });
});

test('the marks between the letters make way for the Kaaba', () => {
  const keys = (bearing: number | null) => qiblaBetweenMarks(bearing).map(({ angle }) => angle);
  expect(keys(null)).toEqual([45, 135, 225, 315]);
  expect(keys(65)).toEqual([135, 225, 315]);
  expect(keys(65.5)).toEqual([45, 135, 225, 315]);
  expect(keys(330)).toEqual([45, 135, 225]);
});

test.each([
  [359.6, 0, 'qibla.north'],
  [22.4, 22, 'qibla.north'],
  [22.6, 23, 'qibla.northeast'],
  [337.4, 337, 'qibla.northwest'],
  [337.6, 338, 'qibla.north'],
])('a heading of %d is told as %d, %s', (heading, shown, point) => {
  expect([qiblaHeadingShown(heading), qiblaHeadingPoint(heading)]).toEqual([shown, point]);
});
