import { expect, test } from 'vitest';
import { ayahFit, falakEdgeFit, falakSideFit, falakStageFit } from './world-fit';

const frame = { w: 1080, h: 2400 };
const dial = { y: 351, h: 1054 };

test('the dial spans the stage, and shrinks where its words need the room', () => {
  const tall = falakStageFit({ w: 412, h: 915 }, frame, dial, 120, 90, 196);
  expect(tall.scale).toBeCloseTo(412 / 1080);
  expect(tall.left).toBeCloseTo(0);
  expect(tall.top).toBeCloseTo(-5.9, 1);
  expect(tall.wordsTop).toBeCloseTo(534.08, 2);

  const short = falakStageFit({ w: 412, h: 700 }, frame, dial, 120, 90, 196);
  expect(short.scale).toBeCloseTo(290 / 1054);
  expect(short.top).toBeCloseTo(19.43, 2);
  expect(short.wordsTop).toBeCloseTo(410);

  // Too low for any dial above the words: it keeps most of its size.
  expect(falakStageFit({ w: 412, h: 480 }, frame, dial, 120, 90, 196).scale).toBeCloseTo((0.62 * 412) / 1080);
});

test('on a low stage the whole dial stands beside its words', () => {
  const box = { ...dial, x: 79, w: 967 };
  const { scale, left, top, wordsTop } = falakSideFit({ w: 844, h: 390 }, box, 50, 90, 200);
  expect([top + box.y * scale, top + (box.y + box.h) * scale]).toEqual([
    expect.closeTo(50),
    expect.closeTo(300),
  ]);
  expect(left + box.x * scale).toBeGreaterThan(90);
  expect(left + (box.x + box.w) * scale).toBeLessThan(422);
  expect(wordsTop).toBe(75);
});

test.each([
  [412, 915],
  [915, 412],
  [820, 1180],
])('on a stage of %i × %i the Earth leaves no gap around it', (w, h) => {
  const { scale, left, top, wordsTop } = falakEdgeFit({ w, h }, frame, 1300, 120, 90, 196);
  expect(left).toBeLessThanOrEqual(0);
  expect(left + frame.w * scale).toBeGreaterThanOrEqual(w - 1e-9);
  expect(top).toBeLessThanOrEqual(0);
  expect(top + frame.h * scale).toBeGreaterThanOrEqual(h - 1e-9);
  expect(wordsTop).toBeCloseTo(top + 1300 * scale + 30);
});

test.each([
  [500, 400, 0.78],
  [401, 400, 1],
  [1000, 300, 0.55],
  [0, 400, 1],
])('words %i high in a room of %i shrink to %d', (measured, available, factor) => {
  expect(ayahFit(1, measured, available)).toBe(factor);
});
