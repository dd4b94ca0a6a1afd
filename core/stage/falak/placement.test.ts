import { expect, test } from 'vitest';
import { falakRingBox } from '@/core/other-devices/falak-moon';
import { type FalakPoint, falakOnFrame, falakSpacePoint } from './camera';
import { falakPlacement } from './placement';
import { FALAK } from './render';
import { FALAK_RENDERS, FALAK_TABLET, falakLayoutName } from './renders';

const screen = (width: number, height: number, topBar = 0) => ({
  width,
  height,
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
  topBar,
  textHeight: 200,
});

test.each([
  [390, 844, 'phone-portrait'],
  [844, 390, 'phone-landscape'],
  [820, 1180, 'tablet-portrait'],
  [1180, 820, 'tablet-landscape'],
  [600, 900, 'tablet-portrait'],
] as const)('a screen of %i by %i is "%s"', (width, height, name) => {
  expect(falakLayoutName(width, height)).toBe(name);
  expect(FALAK_RENDERS[name].fit).toBe(width > height ? 'cover' : 'phone');
});

test('the camera of the wide pictures sees the Earth, the ring and the Moon where they stand', () => {
  const { camera, frame, earthCentre, dialBox, moon } = FALAK_TABLET;
  const centre: FalakPoint = falakOnFrame(camera, frame, falakSpacePoint(camera, [0, 0, 0]));
  expect([centre.x, centre.y].map(Math.round)).toEqual(earthCentre);
  const known = { 0: [1800, 491], 45: [924, 291], 90: [535, 888], 135: [1507, 1140], 179: [1811, 505] };
  for (const [index, [x, y]] of Object.entries(known)) {
    expect(Math.abs(moon[+index].x - x), index).toBeLessThan(3);
    expect(Math.abs(moon[+index].y - y), index).toBeLessThan(3);
  }
  for (const { x, y, w, h } of [falakRingBox(FALAK_TABLET), ...moon]) {
    expect(Math.min(x - dialBox.x, y - dialBox.y)).toBeGreaterThan(-4);
    expect(Math.max(x + w - dialBox.x - dialBox.w, y + h - dialBox.y - dialBox.h)).toBeLessThan(4);
  }
});

test.each([
  ['on the picture', screen(540, 1000), { x: 100, y: 1500, w: 880, h: 700 }, 'safe', true],
  ['beside it', screen(1000, 500), undefined, 'start', false],
  ['under it', screen(390, 700), undefined, 'bottom', true],
] as const)('a text stands %s, and the dial is whole', (_, room, safe, side, fills) => {
  const { scale, left, top, stage, text, ...placed } = falakPlacement(room, FALAK, FALAK.dialBox, safe);
  expect([text.side, placed.fills]).toEqual([side, fills]);
  const { x, y, w, h } = FALAK.dialBox;
  expect(x * scale + left).toBeGreaterThanOrEqual(stage.x - 0.5);
  expect((x + w) * scale + left).toBeLessThanOrEqual(stage.x + stage.w + 0.5);
  expect(y * scale + top).toBeGreaterThanOrEqual(stage.y - 0.5);
  expect((y + h) * scale + top).toBeLessThanOrEqual(stage.y + stage.h + 0.5);
});
