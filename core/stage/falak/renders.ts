import { PACK_SERVER } from '@/core/text/addresses';
import { type FalakBox, type FalakCamera, falakOnFrame, falakSpacePoint, type Size } from './camera';
import { FALAK, type FalakRender } from './render';

// Which pictures suit a screen of which shape.

type LayoutName = `${'phone' | 'tablet'}-${'portrait' | 'landscape'}`;

const TABLET_SHORT_SIDE = 600;

export const falakLayoutName = (width: number, height: number): LayoutName =>
  `${Math.min(width, height) >= TABLET_SHORT_SIDE ? 'tablet' : 'phone'}-${width > height ? 'landscape' : 'portrait'}`;

/** The Moon's way round the globe, in radii of the Earth: towards the new Moon and the first quarter. */
const MOON_PATH = {
  radius: 1.62,
  size: 0.412,
  new: [-0.71331, -0.60429, -0.35499],
  quarter: [0.69919, -0.64846, -0.30105],
} as const;

/** Where the Moon stands in a camera's pictures, every two degrees from the sun. */
function moonBoxes(camera: FalakCamera, frame: Size): FalakBox[] {
  return Array.from({ length: FALAK.moon.length }, (_, index) => {
    const angle = (index * 2 * Math.PI) / 180;
    const [cos, sin] = [MOON_PATH.radius * Math.cos(angle), MOON_PATH.radius * Math.sin(angle)];
    const middle = [0, 1, 2].map((axis) => cos * MOON_PATH.new[axis] + sin * MOON_PATH.quarter[axis]);
    const edge = middle.map((at, axis) => at + (MOON_PATH.size / 2) * camera.r[axis]);
    const [at, { x }] = [middle, edge].map(([x, y, z]) =>
      falakOnFrame(camera, frame, falakSpacePoint(camera, [x, y, z])),
    );
    const size = 2 * (x - at.x);
    return { x: at.x - size / 2, y: at.y - size / 2, w: size, h: size };
  });
}

const frame = { w: 2560, h: 1600 };
const camera: FalakCamera = {
  ...FALAK.camera,
  p: [-3.6557322, 4.0776644, 12.3003531],
  f: [0.2715107, -0.3028475, -0.9135454],
  r: [-0.9437188, -0.2700601, -0.1909513],
  u: [0.1888831, -0.9139754, 0.3591271],
  fpx: 5773.7069,
  sx: 0,
  sy: -0.0117188,
  ring: 1.36,
};

/** Taken for a screen that lies on its side, with room for words at both sides of the globe. */
export const FALAK_TABLET: FalakRender = {
  base: `${PACK_SERVER}/falak/v1/m1/tablet`,
  set: 'm1/tablet',
  fit: 'cover',
  frame,
  camera,
  earthCentre: [1280, 770],
  dialBox: { x: 496, y: 244, w: 1567, h: 1139 },
  wings: { left: { x: 104, y: 440, w: 390, h: 720 }, right: { x: 2088, y: 440, w: 380, h: 720 } },
  moon: moonBoxes(camera, frame),
  labels: { side: 0.55, halfWidth: 573, besideGap: 30, over: 70, apart: 90 },
  arc: { cx: 1280, cy: 2190, r: 1180, half: 0.62, apex: 1010, weight: 1.25 },
  diveCity: {
    fajr: [2002, 685.6],
    dhuhr: [1280, 430],
    asr: [1280, 604.5],
    maghrib: [1280, 376.5],
    isha: [1490.5, 422.9],
  },
};

export const FALAK_RENDERS: Record<LayoutName, FalakRender> = {
  'phone-portrait': FALAK,
  'tablet-portrait': FALAK,
  'phone-landscape': FALAK_TABLET,
  'tablet-landscape': FALAK_TABLET,
};
