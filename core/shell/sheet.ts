// How a sheet opens, closes and follows a drag.

/** How far a touch moves until it is clear what it drags, in px. */
const SHEET_DRAG_DECIDE = 12;
/** A release closes past this share of the panel, but never before the least distance. */
const SHEET_CLOSE_SHARE = 0.2;
const SHEET_CLOSE_LEAST = 70;
/** A release faster than this, in px per ms, is a flick, and closes after a short way. */
const SHEET_CLOSE_FLICK = 0.55;
const SHEET_FLICK_LEAST = 20;

export const SHEET_IN_MS = 260;
export const SHEET_OUT_MS = 200;
/** How long a sheet moves after a drag: back up, or down if the drag closes it. */
export const SHEET_BACK_MS = 160;
export const SHEET_AWAY_MS = 150;

/** Assumed until the panel is laid out. */
const USUAL_HEIGHT = 400;

/**
 * Tells whether a drag moves the sheet. Null until the touch has gone far enough. A scrolled body scrolls back first.
 */
export function sheetDragOwner(dx: number, dy: number, onBody: boolean, bodyOffset: number) {
  'worklet';
  const [across, along] = [Math.abs(dx), Math.abs(dy)];
  if (Math.max(across, along) < SHEET_DRAG_DECIDE) return null;
  const down = dy > 0 && along > across;
  return down && !(onBody && bodyOffset > 1) ? 'sheet' : 'other';
}

/** Whether a drag released after `dy` px at `vy` px per ms closes the sheet. */
export function sheetCloses(dy: number, vy: number, height: number) {
  'worklet';
  const far = Math.max(SHEET_CLOSE_LEAST, (height > 0 ? height : USUAL_HEIGHT) * SHEET_CLOSE_SHARE);
  return dy > far || (vy > SHEET_CLOSE_FLICK && dy > SHEET_FLICK_LEAST);
}

/** How far below its place the panel stands, `shown` from 0 (closed) to 1 and pulled down by `pull` px. */
export function sheetOffset(shown: number, pull: number, height: number, fallback: number) {
  'worklet';
  return (1 - shown) * (height > 0 ? height : fallback) + Math.max(0, pull);
}

/** The veil's share of its full darkness. */
export function veilShare(shown: number, pull: number, height: number) {
  'worklet';
  const pulled = Math.max(0, pull) / (height > 0 ? height : USUAL_HEIGHT);
  return Math.min(1, Math.max(0, shown * (1 - pulled)));
}
