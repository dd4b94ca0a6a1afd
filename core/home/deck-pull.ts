import { sheetRest } from '@/core/stage/turn';

// Decides whether a drag moves the home's deck, how far and how fast. `lift` is how far the deck stands above its
// closed place, `range` how far it can go, both in px. `dy` is positive when the finger moves down. Speeds are in px
// per ms.

/** This close to an end the deck counts as arrived, and isn't animated any further. */
export const SHEET_AT_END = 0.5;
/** The share of the way within which the deck counts as near an end. */
export const SHEET_NEAR = 0.02;
export const SHEET_FLICK = 0.25;
/** How far a touch that stopped the moving deck must go to drag it. */
export const SHEET_CAUGHT_SLOP = 2;

export const SHEET_GLIDE_MIN = 140;
export const SHEET_GLIDE_MAX = 380;
export const SHEET_GLIDE_REST_MIN = 200;

export type DeckRest = 'closed' | 'open';

/** How far a list on the stage is scrolled, and how far it can be. */
export type WorldScroll = { offset: number; max: number };

export type PullFacts = {
  lift: number;
  range: number;
  /** The touch began on the deck's scrolling body, not above it. */
  onBody: boolean;
  bodyOffset: number;
  /** How far the world under the deck is scrolled. Null if it doesn't scroll. */
  world: WorldScroll | null;
};

export function sheetAt(lift: number, range: number): DeckRest | 'between' {
  'worklet';
  const near = Math.max(SHEET_AT_END, range * SHEET_NEAR);
  if (lift <= near) return 'closed';
  return lift >= range - near ? 'open' : 'between';
}

/** Whether the deck stands between its ends, where it can't stay. */
export function sheetBetween(lift: number, range: number) {
  'worklet';
  return lift > SHEET_AT_END && lift < range - SHEET_AT_END;
}

/** Tells whether a vertical drag moves the deck. A list under the finger scrolls to its end first. */
export function sheetPullOwner(dy: number, { lift, range, onBody, bodyOffset, world }: PullFacts) {
  'worklet';
  const at = sheetAt(lift, range);
  if (at === 'between') return 'sheet';
  if (at === 'closed') return dy < 0 && !(world && world.max - world.offset > 1) ? 'sheet' : 'other';
  return dy > 0 && !(onBody && bodyOffset > 1) ? 'sheet' : 'other';
}

export function sheetDrag(from: number, dy: number, range: number) {
  'worklet';
  return Math.min(range, Math.max(0, from - dy));
}

/** Where the deck goes when it is let go. A flick counts more than its position. */
export function sheetRelease(lift: number, range: number, from: DeckRest, vy: number) {
  'worklet';
  if (Math.abs(vy) > SHEET_FLICK) return vy > 0 ? 0 : range;
  return sheetRest(lift, range, from);
}

/**
 * How long the glide takes; 0 for none. A thrown deck starts as fast as the finger was. It slows down from three times
 * its mean speed, so it needs three times the distance over that speed.
 */
export function sheetGlideMs(lift: number, to: number, vy: number, range: number) {
  'worklet';
  const way = Math.abs(to - lift);
  if (way < SHEET_AT_END) return 0;
  const share = Math.min(1, way / Math.max(1, range));
  const unhurried = SHEET_GLIDE_REST_MIN + (SHEET_GLIDE_MAX - SHEET_GLIDE_REST_MIN) * share;
  const speed = to > lift ? -vy : vy;
  if (speed <= 0) return unhurried;
  return Math.min(unhurried, Math.max(SHEET_GLIDE_MIN, (3 * way) / speed));
}
