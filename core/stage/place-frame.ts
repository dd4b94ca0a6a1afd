import type { Size } from '@/core/geometry';

// Fits a background picture into its screen.

/** All pictures of places are laid out at this aspect. */
export const PLACE_ASPECT = 16 / 9;

export type PlaceFrame = Size & { left: number; top: number };

/** Where a picture stands that covers the box. `anchorX` is the share of the excess width that is cut at the left. */
export function placeFrame(box: Size, anchorX = 0.5, aspect = PLACE_ASPECT): PlaceFrame {
  const [w, h] = [Math.max(0, box.width), Math.max(0, box.height)];
  const [width, height] = h * aspect >= w ? [h * aspect, h] : [w, w / aspect];
  return { left: (w - width) * anchorX, top: (h - height) / 2, width, height };
}

/** The whole picture, or the part of it that an upright phone shows, which art/render.mjs draws sharper. */
export type Cut = 'wide' | 'upright';

/** The columns that a cut holds, as shares of the whole picture's width. */
const COLUMNS: Record<Cut, { from: number; to: number }> = {
  wide: { from: 0, to: 1 },
  upright: { from: 0.33, to: 0.75 },
};

/** Where a cut stands: exactly over its part of the whole picture. */
export function cutFrame(cut: Cut, box: Size, anchorX?: number): PlaceFrame {
  const whole = placeFrame(box, anchorX);
  const { from, to } = COLUMNS[cut];
  return { ...whole, left: whole.left + whole.width * from, width: whole.width * (to - from) };
}

/** The sharpest cut that fills the box. */
export function cutFor(box: Size, anchorX?: number): Cut {
  const { left, width } = cutFrame('upright', box, anchorX);
  return left <= 0 && left + width >= box.width ? 'upright' : 'wide';
}

/** Smaller differences come from rounding. */
export const sizeDiffers = (a: Size, b: Size) =>
  Math.abs(a.width - b.width) >= 0.5 || Math.abs(a.height - b.height) >= 0.5;

/** Whether the window was rotated while another screen was in front. */
export const redrawsOnReturn = (left: Size | null, now: Size) => left !== null && sizeDiffers(left, now);
