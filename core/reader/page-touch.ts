// How fingers move the pages of the mushaf. A higher page lies further left, so a drag to the right turns on. All of it
// runs while the finger moves, beside the app's own thread. In px, speeds in px per ms.

export type Point = { x: number; y: number };
export type Size = { width: number; height: number };

/** A point (u, v) of the page is seen at (x + k·u, y + k·v). */
export type Look = Point & { k: number };

export const WHOLE: Look = { k: 1, x: 0, y: 0 };
export const DOUBLE_TAP_ZOOM = 2.2;
export const DOUBLE_TAP_MS = 320;

const SLOP = 8;
const MOST = 3.5;
/** No more than this is no zoom at all. */
const LEAST_ZOOM = 1.02;
const TURN_SHARE = 0.22;
const FLICK = 0.4;
const EDGE_GIVES = 0.25;

export function isZoomed(k: number): boolean {
  'worklet';
  return k > LEAST_ZOOM;
}

/** Whether a drag is for the pages; null until it has gone far enough to tell. */
export function pagesOwn({ x, y }: Point, zoomed: boolean): boolean | null {
  'worklet';
  if (Math.abs(x) <= SLOP && Math.abs(y) <= SLOP) return null;
  return zoomed || Math.abs(x) > Math.abs(y);
}

/** How far the pages follow the finger: past the first and the last one they give way a little only. */
export function pagesFollow(travel: number, atFirst: boolean, atLast: boolean): number {
  'worklet';
  const pastEnd = travel > 0 ? atLast : atFirst;
  return pastEnd ? travel * EDGE_GIVES : travel;
}

/** What a released drag does: 1 turns on, -1 turns back. */
export function turnOf(travel: number, speed: number, width: number): 1 | 0 | -1 {
  'worklet';
  if (travel > TURN_SHARE * width || speed > FLICK) return 1;
  if (travel < -TURN_SHARE * width || speed < -FLICK) return -1;
  return 0;
}

// What runs beside the app's thread can only call what stands above it.

function heldIn(at: number, end: number): number {
  'worklet';
  return Math.min(Math.max(at, Math.min(0, end)), Math.max(0, end));
}

/** A zoomed page always covers its whole area. */
export function covering({ k, x, y }: Look, { width, height }: Size): Look {
  'worklet';
  return { k, x: heldIn(x, width * (1 - k)), y: heldIn(y, height * (1 - k)) };
}

/** The look with `k`, in which what stood under `from` stands under `to`, and no more is bared than before. */
export function zoomedBy(look: Look, k: number, from: Point, to: Point, size: Size): Look {
  'worklet';
  const scale = Math.min(Math.max(k, Math.min(1, look.k)), MOST);
  const ratio = scale / look.k;
  return covering(
    { k: scale, x: to.x - (from.x - look.x) * ratio, y: to.y - (from.y - look.y) * ratio },
    size,
  );
}
