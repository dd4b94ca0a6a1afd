import type { GradientSpec } from '@/src/ui/Gradient';
import { color } from '@/src/ui/theme';

// The colours behind the worlds that have no picture, and on their ornaments.

export const ORNAMENT_FADE_IN: GradientSpec = {
  linear: 'right',
  stops: [
    [0, color.goldLine, 0],
    [1, color.goldLine, 0.9],
  ],
};

export const ORNAMENT_FADE_OUT: GradientSpec = {
  linear: 'right',
  stops: [
    [0, color.goldLine, 0.9],
    [1, color.goldLine, 0],
  ],
};

/** Behind the hero, where its words cross a white dome or the evening's clouds. */
export const HERO_POOL: GradientSpec = {
  radial: { at: [0.5, 0.48], radius: [0.5, 0.44] },
  stops: [
    [0, '#040e16', 0.46],
    [0.6, '#040e16', 0.42],
    [1, '#040e16', 0],
  ],
};

/** The same on a low stage, where the words stand across its whole width. */
export const LOW_POOL: GradientSpec = {
  radial: { at: [0.5, 0.5], radius: [0.7, 0.75] },
  stops: [
    [0, '#040e16', 0.5],
    [0.6, '#040e16', 0.42],
    [1, '#040e16', 0],
  ],
};

export const AYAH_GLOW: GradientSpec = {
  radial: { at: [0.5, 0.42], radius: [0.9, 0.6] },
  stops: [
    [0, '#123247'],
    [0.42, '#0a2231'],
    [1, '#05121c'],
  ],
};

export const AYAH_VIGNETTE: GradientSpec = {
  radial: { at: [0.5, 0.45], radius: [0.8, 0.7] },
  stops: [
    [0.4, '#02080d', 0],
    [1, '#02080d', 0.72],
  ],
};

/** Behind the words of the Names. */
export const NAMES_POOL: GradientSpec = {
  radial: { at: [0.5, 0.48], radius: [0.65, 0.38] },
  stops: [
    [0, '#040e16', 0.35],
    [1, '#040e16', 0],
  ],
};

export const FALAK_FADE: GradientSpec = {
  linear: 'bottom',
  stops: [
    [0, '#000', 0],
    [0.46, '#000', 1],
    [1, '#000', 1],
  ],
};

/** A wide clip sets out from one side of the stage, and the Earth in it grows beyond its edge. */
export const FALAK_EDGE: GradientSpec = {
  linear: 'right',
  stops: [
    [0, '#000', 1],
    [0.12, '#000', 0],
  ],
};

export const CALENDAR_SKY: GradientSpec = {
  linear: 'bottom',
  stops: [
    [0, '#0c1d3a'],
    [0.38, '#081a2c'],
    [0.72, '#05121c'],
    [1, '#02080d'],
  ],
};

/**
 * Stars beside the words, where no letter takes one for its dot: x in parts of the left margin (below 0) or of the
 * right one, from the edge; y in % of the sky.
 */
export const STAR_FIELD = [
  { x: -0.35, y: 18, radius: 0.5, opacity: 0.53 },
  { x: -0.7, y: 33, radius: 0.75, opacity: 0.4 },
  { x: -0.2, y: 47, radius: 0.5, opacity: 0.33 },
  { x: -0.55, y: 63, radius: 0.75, opacity: 0.27 },
  { x: -0.3, y: 81, radius: 0.5, opacity: 0.2 },
  { x: 0.6, y: 15, radius: 0.75, opacity: 0.47 },
  { x: 0.25, y: 37, radius: 0.5, opacity: 0.4 },
  { x: 0.65, y: 54, radius: 0.5, opacity: 0.33 },
  { x: 0.4, y: 71, radius: 0.5, opacity: 0.27 },
  { x: 0.2, y: 92, radius: 0.5, opacity: 0.2 },
] as const;
