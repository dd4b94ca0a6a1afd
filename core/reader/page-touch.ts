import type { Point, Size } from '@/core/geometry';
// How fingers move the pages of the mushaf. A higher page lies further left, so a drag to the right turns on. All of it
// runs while the finger moves, beside the app's own thread. In px, speeds in px per ms.

/** A point (u, v) of the page is seen at (x + k·u, y + k·v). */
export type PageZoom = Point & { k: number };

export const NOT_ZOOMED: PageZoom = { k: 1, x: 0, y: 0 };
export const DOUBLE_TAP_ZOOM = 2.2;
export const DOUBLE_TAP_MS = 320;

const SLOP = 8;
const MAX_ZOOM = 3.5;
/** No more than this is no zoom at all. */
const MIN_ZOOM = 1.02;
const TURN_SHARE = 0.22;
const FLICK = 0.4;
const EDGE_RESISTANCE = 0.25;

export function isZoomed(k: number): boolean {
  'worklet';
  return k > MIN_ZOOM;
}

/** Whether a drag is for the pages; null until it has gone far enough to tell. */
export function isPageDrag({ x, y }: Point, zoomed: boolean): boolean | null {
  'worklet';
  if (Math.abs(x) <= SLOP && Math.abs(y) <= SLOP) return null;
  return zoomed || Math.abs(x) > Math.abs(y);
}

/** How far the pages follow the finger: past the first and the last one they give way a little only. */
export function pageDragOffset(travel: number, atFirst: boolean, atLast: boolean): number {
  'worklet';
  const pastEnd = travel > 0 ? atLast : atFirst;
  return pastEnd ? travel * EDGE_RESISTANCE : travel;
}

/** What a released drag does: 1 turns on, -1 turns back. */
export function turnAfterDrag(travel: number, speed: number, width: number): 1 | 0 | -1 {
  'worklet';
  if (travel > TURN_SHARE * width || speed > FLICK) return 1;
  if (travel < -TURN_SHARE * width || speed < -FLICK) return -1;
  return 0;
}

// What runs beside the app's thread can only call what stands above it.

function clampBetween(at: number, end: number): number {
  'worklet';
  return Math.min(Math.max(at, Math.min(0, end)), Math.max(0, end));
}

/** A zoomed page always covers its whole area. */
export function keepPageCovered({ k, x, y }: PageZoom, { width, height }: Size): PageZoom {
  'worklet';
  return { k, x: clampBetween(x, width * (1 - k)), y: clampBetween(y, height * (1 - k)) };
}

/** The look with `k`, in which what stood under `from` stands under `to`, and no more is bared than before. */
export function zoomedBy(look: PageZoom, k: number, from: Point, to: Point, size: Size): PageZoom {
  'worklet';
  const scale = Math.min(Math.max(k, Math.min(1, look.k)), MAX_ZOOM);
  const ratio = scale / look.k;
  return keepPageCovered(
    { k: scale, x: to.x - (from.x - look.x) * ratio, y: to.y - (from.y - look.y) * ratio },
    size,
  );
}
