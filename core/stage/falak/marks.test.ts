import { expect, test } from 'vitest';
import { FARD } from '@/core/prayer/terms';
import { dialFit, dialMarks, highestLabel, isBehindLabel } from './marks';
import { FALAK } from './render';

test.each([
  [390, 844],
  [390, 700],
  [820, 1180],
  [1280, 800],
])('on a stage of %i by %i no name stands in the header', (w, h) => {
  const top = 90;
  expect(highestLabel(FALAK, dialFit(FALAK, { w, h }, top, 120, 196, 15), 15)).toBeGreaterThan(top - 2);
});

const fit = dialFit(FALAK, { w: 390, h: 844 }, 110, 120, 196, 15);

/** The marks on a phone, with the five prayers at these hour angles. */
function marksAt(hours: readonly number[]) {
  const gems = FARD.map((prayer, at) => ({
    prayer,
    name: prayer,
    time: '12:34 PM',
    hourAngle: hours[at],
    state: 'next' as const,
  }));
  const room = { x: 8, y: 100, w: 374, h: fit.wordsTop - 100 };
  return dialMarks(FALAK, fit, gems, -90, room, 15);
}

test.each([
  ['in the north in June', [170, 0, 94, 172, 178]],
  ['in the north in December', [-58, 0, 2, 8, 58]],
  ['all in one hour', [176, 178, 180, 182, 184]],
])('%s no name lies on another', (_, hours) => {
  const { labels } = marksAt(hours);
  for (const [at, a] of labels.entries()) {
    for (const b of labels.slice(at + 1)) {
      expect(Math.max(Math.abs(a.x - b.x) / 65, Math.abs(a.y - b.y) / 36)).toBeGreaterThanOrEqual(1);
    }
  }
});

test('a half Moon in winter stands behind the time of isha, a full one behind none', () => {
  const { labels } = marksAt([-108, 0, 52, 80, 106]);
  const isBehind = (picture: number) => isBehindLabel(FALAK.moon[picture], fit, labels, 15);
  expect([50, 90].map(isBehind)).toEqual([true, false]);
});
