import { expect, test } from 'vitest';
import { FARD } from '@/core/prayer/terms';
import { dialFit, dialMarks, highestLabel } from './marks';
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

test.each([
  ['in the north in June', [170, 0, 94, 172, 178]],
  ['in the north in December', [-58, 0, 2, 8, 58]],
  ['all in one hour', [176, 178, 180, 182, 184]],
])('%s no name lies on another', (_, hours) => {
  const stage = { w: 390, h: 844 };
  const fit = dialFit(FALAK, stage, 110, 120, 196, 15);
  const gems = FARD.map((prayer, at) => ({
    prayer,
    name: prayer,
    time: '12:34 PM',
    hourAngle: hours[at],
    state: 'next' as const,
  }));
  const room = { x: 8, y: 100, w: 374, h: fit.wordsTop - 100 };
  const { labels } = dialMarks(FALAK, fit, gems, -90, room, 15);
  for (const [at, a] of labels.entries()) {
    for (const b of labels.slice(at + 1)) {
      expect(Math.max(Math.abs(a.x - b.x) / 65, Math.abs(a.y - b.y) / 36)).toBeGreaterThanOrEqual(1);
    }
  }
});
