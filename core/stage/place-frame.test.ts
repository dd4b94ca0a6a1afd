import { expect, test } from 'vitest';
import { placeFrame, redrawsOnReturn } from '@/core/stage/place-frame';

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

test('a picture is drawn anew when the window has turned behind another screen', () => {
  const upright = { width: 390, height: 844 };
  expect(redrawsOnReturn(null, upright)).toBe(false);
  expect(redrawsOnReturn(upright, { width: 390.4, height: 844 })).toBe(false);
  expect(redrawsOnReturn(upright, { width: 844, height: 390 })).toBe(true);
});
