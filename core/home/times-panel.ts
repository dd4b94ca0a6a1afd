// How the day panel moves: its pages turn by a drag across, and it folds by a drag down. Distances are in px, speeds in
// px per ms; right and down are positive. Page 0 is today, and rests at position 0.

/** How far a touch moves until it is clear what it drags. */
export const TIMES_DECIDE = 12;
/** How much of the drag the pages follow past the first and the last day. */
export const PAGE_RUBBER = 0.3;
/** The share of a page's width after which a slow drag turns it. */
export const PAGE_COMMIT = 0.22;
export const FLICK = 0.5;
/** The share of the panel's height after which a slow drag folds it. */
export const FOLD_COMMIT = 0.2;
const FOLD_FLICK_LEAST = 20;

/** The points of the Bézier curve of all timed motion: a quick start and a gentle end. */
export const EASE_POINTS = [0.22, 0.8, 0.24, 1] as const;
export const UNFOLD_MS = 420;
export const FOLD_MS = 300;
/** How long a turn to another day takes: by a button, after a drag, and back to the same day. */
export const PAGE_MS = 360;
export const PAGE_DRAG_MS = 300;
export const PAGE_SAME_MS = 220;
/** Moving back up after a drag that doesn't fold the panel. */
export const FOLD_BACK_MS = 200;

export const TIMES_TABLET_WIDTH = 620;
/** The height of the header, the headings and the foot together, and the least height of the list. */
export const TIMES_FIXED_ROOM = 320;
export const TIMES_LIST_LEAST = 200;
/** How far the phone's text size enlarges the panel's texts. */
export const TIMES_TEXT_SCALE = 1.5;

export type TimesFrame = {
  /** From the edges of the screen. */
  top: number;
  bottom: number;
  maxWidth?: number;
  /** As high as the frame; otherwise as high as its content, and in the middle. */
  full: boolean;
  /** The panel is so low that its head scrolls with the list, except for the day's name. */
  compact: boolean;
};

/** Tells what a drag moves. Null until it has gone far enough. `atTop`: the list under the finger is at its top. */
export function timesTouch(dx: number, dy: number, atTop: boolean) {
  'worklet';
  const [across, along] = [Math.abs(dx), Math.abs(dy)];
  if (across < TIMES_DECIDE && along < TIMES_DECIDE) return null;
  if (across > along) return 'page';
  return atTop && dy > 0 ? 'fold' : 'list';
}

/** How far the pages follow a drag of `dx` that began on `page`. */
export function pageDrag(dx: number, page: number, count: number, width: number) {
  'worklet';
  const past = (page <= 0 && dx > 0) || (page >= count - 1 && dx < 0);
  return past ? dx * PAGE_RUBBER : Math.min(width, Math.max(-width, dx));
}

export function pagePos(start: number, dx: number, count: number, width: number) {
  'worklet';
  return width > 0 ? start - pageDrag(dx, Math.round(start), count, width) / width : start;
}

/** The page on which a released drag ends, one away at most. A flick counts more than the distance. */
export function pageRelease(dx: number, vx: number, page: number, count: number, width: number) {
  'worklet';
  let step = 0;
  if (Math.abs(vx) > FLICK) step = -Math.sign(vx);
  else if (Math.abs(dx) > width * PAGE_COMMIT) step = -Math.sign(dx);
  return Math.min(count - 1, Math.max(0, page + step));
}

/** Whether the panel, let go `dy` below its place, folds. */
export function foldRelease(dy: number, vy: number, height: number) {
  'worklet';
  return dy > 0 && (dy > height * FOLD_COMMIT || (vy > FLICK && dy > FOLD_FLICK_LEAST));
}

/** How far the panel is unfolded while it is dragged: 0 folded, 1 open. */
export function foldShare(dy: number, height: number) {
  'worklet';
  return height > 0 ? Math.min(1, Math.max(0, 1 - Math.max(0, dy) / height)) : 1;
}

export function timesFrame(home: {
  insetTop: number;
  /** Kept free at the bottom for the tab bar; the panel reaches a little into it. */
  foot: number;
  tablet: boolean;
  height: number;
  /** The phone's text size, and the app's own. */
  fontScale: number;
  textSize?: number;
}): TimesFrame {
  const top = home.insetTop + 8;
  const bottom = Math.max(0, home.foot - 16);
  const scale = Math.min(TIMES_TEXT_SCALE, Math.max(1, home.fontScale)) * (home.textSize ?? 1);
  return {
    top,
    bottom,
    maxWidth: home.tablet ? TIMES_TABLET_WIDTH : undefined,
    full: !home.tablet,
    compact: home.height - top - bottom < TIMES_FIXED_ROOM * scale + TIMES_LIST_LEAST,
  };
}

/** Whether a drag turns the stage: only while nothing covers it. */
export const homeGesture = (timesOpen: boolean, deckRaised: boolean) => !timesOpen && !deckRaised;
