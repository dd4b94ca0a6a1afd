import type { Point, Size } from '@/core/geometry';

// How drags and pinches move the pages of the mushaf. Higher pages are further left, so a drag to the right turns to
// the next one. These functions run on the UI thread. In px; speeds are in px per ms.

/** Shows the point (u, v) of the page at (x + k·u, y + k·v). */
export type PageZoom = Point & { k: number };

export const NOT_ZOOMED: PageZoom = { k: 1, x: 0, y: 0 };
export const DOUBLE_TAP_ZOOM = 2.2;
export const DOUBLE_TAP_MS = 320;

const SLOP = 8;
const MAX_ZOOM = 3.5;
/** A smaller zoom counts as none. */
const MIN_ZOOM = 1.02;
const TURN_SHARE = 0.22;
const FLICK = 0.4;
const EDGE_RESISTANCE = 0.25;

export function isZoomed(k: number): boolean {
  'worklet';
  return k > MIN_ZOOM;
}

/** Whether a drag moves the page, not something else. Null until the finger has gone far enough to tell. */
export function isPageDrag({ x, y }: Point, zoomed: boolean): boolean | null {
  'worklet';
  if (Math.abs(x) <= SLOP && Math.abs(y) <= SLOP) return null;
  return zoomed || Math.abs(x) > Math.abs(y);
}

/** How far the pages move with the finger: only a little beyond the first and the last one. */
export function pageDragOffset(travel: number, atFirst: boolean, atLast: boolean): number {
  'worklet';
  const pastEnd = travel > 0 ? atLast : atFirst;
  return pastEnd ? travel * EDGE_RESISTANCE : travel;
}

/** Where a released drag turns to: 1 is the next page, -1 the one before, 0 neither. */
export function turnAfterDrag(travel: number, speed: number, width: number): 1 | 0 | -1 {
  'worklet';
  if (travel > TURN_SHARE * width || speed > FLICK) return 1;
  if (travel < -TURN_SHARE * width || speed < -FLICK) return -1;
  return 0;
}

// On the UI thread, a function can only call functions that are defined above it.

function clampBetween(at: number, end: number): number {
  'worklet';
  return Math.min(Math.max(at, Math.min(0, end)), Math.max(0, end));
}

/** Moves a zoomed page so that it covers its whole area. */
export function keepPageCovered({ k, x, y }: PageZoom, { width, height }: Size): PageZoom {
  'worklet';
  return { k, x: clampBetween(x, width * (1 - k)), y: clampBetween(y, height * (1 - k)) };
}

/** Zooms to `k` and moves the point at `from` to `to`. The page still covers its whole area. */
export function zoomedBy(look: PageZoom, k: number, from: Point, to: Point, size: Size): PageZoom {
  'worklet';
  const scale = Math.min(Math.max(k, Math.min(1, look.k)), MAX_ZOOM);
  const ratio = scale / look.k;
  return keepPageCovered(
    { k: scale, x: to.x - (from.x - look.x) * ratio, y: to.y - (from.y - look.y) * ratio },
    size,
  );
}
