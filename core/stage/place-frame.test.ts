import { expect, test } from 'vitest';
import { cutFor, cutFrame, placeFrame, redrawsOnReturn } from './place-frame';

test.each([
  ['upright on the stage', [225, 400, 0.62], [-301.4, 0, 711.1, 400]],
  ['upright', [225, 400], [-243.1, 0, 711.1, 400]],
  ['wide', [500, 200], [0, -40.6, 500, 281.3]],
  ['not there yet', [0, 0], [0, 0, 0, 0]],
] as const)('a picture covers a box that is %s', (_, [width, height, anchor], frame) => {
  const { left, top, ...size } = placeFrame({ width, height }, anchor);
  const rounded = [left, top, size.width, size.height].map((side) => Math.round(side * 10) / 10 + 0);
  expect(rounded).toEqual(frame);
});

test.each([
  ['a phone held upright', [390, 844], 'upright'],
  ['a short phone held upright', [360, 640], 'upright'],
  ['an unfolded phone', [600, 800], 'wide'],
  ['a phone on its side', [844, 390], 'wide'],
] as const)('%s shows its own cut, at the same place as in the whole picture', (_, [width, height], cut) => {
  for (const anchor of [0.5, 0.62]) {
    expect(cutFor({ width, height }, anchor)).toBe(cut);
    const frame = cutFrame(cut, { width, height }, anchor);
    expect(frame.left).toBeLessThanOrEqual(0);
    expect(frame.left + frame.width).toBeGreaterThanOrEqual(width);
    const whole = placeFrame({ width, height }, anchor);
    expect(frame.left - (cut === 'upright' ? 0.33 * whole.width : 0)).toBeCloseTo(whole.left);
  }
});

test('a picture is laid out again if the window was rotated behind another screen', () => {
  const upright = { width: 390, height: 844 };
  expect(redrawsOnReturn(null, upright)).toBe(false);
  expect(redrawsOnReturn(upright, { width: 390.4, height: 844 })).toBe(false);
  expect(redrawsOnReturn(upright, { width: 844, height: 390 })).toBe(true);
});
