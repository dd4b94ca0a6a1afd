import type { FardPrayer, PerPrayer } from '@/core/prayer/terms';
import { PACK_SERVER } from '@/core/text/addresses';
import type { FalakBox, FalakCamera, Size } from './camera';
import moons from './moons.json';

// What the app has to know about the falak's pictures to lay its marks over them. Places and sizes are in pixels of
// the pictures' own frame. `art/falak` draws them by the same camera.

type PixelPair = readonly [x: number, y: number];

export type FalakRender = {
  /** The pictures' folder on the pack server. */
  base: string;
  /** Their name in the list of regions. */
  set: string;
  /** How a screen is composed around it: lifted to the top of an upright one, or in the middle of a wide one. */
  fit: 'phone' | 'cover';
  frame: Size;
  camera: FalakCamera;
  earthCentre: PixelPair;
  /** The room of the ring and the Moon's path. */
  dialBox: FalakBox;
  /** Beside the globe, where words may stand. */
  wings: { left: FalakBox; right: FalakBox } | null;
  /** Where each picture of the Moon stands. */
  moon: readonly FalakBox[];
  labels: LabelRules;
  /** The window from a prayer's beginning to its iqamah, over the picture that a dive ends on. */
  arc: { cx: number; cy: number; r: number; half: number; apex: number; weight: number };
  /** The place in the built-in region's pictures. */
  diveCity: PerPrayer<PixelPair>;
};

/** How the prayers' names stand by their gems. */
export type LabelRules = {
  /** Farther from the middle than this share of `halfWidth` they stand beside the gem, else above or below it. */
  side: number;
  halfWidth: number;
  besideGap: number;
  over: number;
  /** Between two on the same side. */
  apart: number;
};

export const FALAK: FalakRender = {
  base: `${PACK_SERVER}/falak/v1/m1/phone`,
  set: 'm1/phone',
  fit: 'phone',
  wings: null,
  frame: { w: 1080, h: 2400 },
  camera: {
    p: [-2.1697023, 4.1018257, 10.4223328],
    f: [0.1901802, -0.3595361, -0.9135454],
    r: [-0.6794021, 0.6235188, -0.3868295],
    u: [-0.7086919, -0.694232, 0.1256886],
    e1: [-0.7445789, -0.6675344, 0],
    e2: [0.6675344, -0.7445789, 0],
    fpx: 3409.4258,
    sx: 0.012963,
    sy: -0.3240741,
    ring: 1.3,
  },
  earthCentre: [526, 850],
  dialBox: { x: 79, y: 351, w: 967, h: 1054 },
  moon: moons.map(([x, y, w, h]) => ({ x, y, w, h })),
  labels: { side: 0.45, halfWidth: 407, besideGap: 21, over: 62, apart: 90 },
  arc: { cx: 540, cy: 2262, r: 880, half: 0.52, apex: 1382, weight: 1 },
  diveCity: {
    fajr: [956.8, 976],
    dhuhr: [540, 743.8],
    asr: [540, 942.3],
    maghrib: [540, 793.4],
    isha: [662.8, 821.1],
  },
};

/** Sizes and colours of the marks. */
export const FALAK_INSTRUMENTS = {
  gem: 21,
  gemCurrent: 26,
  gemGlowCurrent: 44,
  progress: 4,
  progressHalos: [
    { width: 14, opacity: 0.08 },
    { width: 7, opacity: 0.16 },
  ],
  bead: 5.5,
  beadGlow: 30,
  city: 5.5,
  cityEdge: 1.5,
  cityGlow: 38,
  hand: 2,
  sunriseTick: 2.6,
  /** In radii of the Earth, inwards and outwards from the ring. */
  sunriseTickIn: 0.022,
  sunriseTickOut: 0.03,
  colours: { current: '#ffe2b2', past: '#c9a96e', upcoming: '#f6ecd8' },
} as const;

/** The Earth is always lit as on a day in November, when a part of the night side is in view. */
export const FALAK_SEASON_SET = -18;
/** The folder of the dives of a region that names none of its own. */
export const DIVE_FOLDER = 'dive';

const threeDigits = (number: number) => String(number).padStart(3, '0');

export const falakEarthUrl = ({ base }: FalakRender, frame: number, set = FALAK_SEASON_SET) =>
  `${base}/earth/d${set}/g${threeDigits(frame)}.jpg`;

export const falakMoonUrl = ({ base }: FalakRender, index: number) =>
  `${base}/moon180/m${threeDigits(index)}.png`;

/** The picture that a dive ends on. */
export const falakHoldUrl = ({ base }: FalakRender, prayer: FardPrayer, folder = DIVE_FOLDER) =>
  `${base}/${folder}/${prayer}.jpg`;

export const falakClipUrl = ({ base }: FalakRender, prayer: FardPrayer, folder = DIVE_FOLDER) =>
  `${base}/${folder}/${prayer}.mp4`;
