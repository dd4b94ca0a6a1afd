import type { Point } from '@/core/geometry';
import { DAY_MS, MINUTE_MS } from '@/core/numbers';
import type { FardPrayer } from '@/core/prayer/terms';
import {
  type FalakBox,
  type FalakCamera,
  type FalakPoint,
  falakCityPoint,
  falakDialPoint,
  falakOnFrame,
  type Size,
} from './camera';
import type { Fit } from './placement';
import { aroundNoon } from './sky';

// The ring of hours as it lies in a picture, a slanted ellipse partly behind the globe, and what a touch on it means.

/** A point (x, y) of the picture stands at (x × scale + left, y × scale + top) of the stage. */
type Render = { frame: Size; camera: FalakCamera };
export type Gem = { prayer: FardPrayer; hourAngle: number };

/** A bead that is dragged this close to a prayer's gem snaps to it. */
export const FALAK_SNAP_DEGREES = 2.5;
/** How far from a mark a finger still hits it, in px of the stage. */
export const FALAK_GRAB = { gem: 24, bead: 30, ring: 26, moon: 22 } as const;
/** A tap on a gem shows the moment this long after its window has opened. */
const AFTER_OPENING_MS = 60_000;

export const onStage = ({ x, y }: Point, { scale, left, top }: Fit): Point => ({
  x: x * scale + left,
  y: y * scale + top,
});

/** A point of the reference frame in the picture's own pixels. */
export const falakFramePoint = ({ camera, frame }: Render, point: FalakPoint): FalakPoint =>
  falakOnFrame(camera, frame, point);

export const falakRingPoint = (render: Render, angle: number, ring?: number): FalakPoint =>
  falakFramePoint(render, falakDialPoint(render.camera, angle, ring));

export const falakPlacePoint = (render: Render, angle: number, latitude: number): FalakPoint =>
  falakFramePoint(render, falakCityPoint(render.camera, angle, latitude));

/** Points along the ring from one hour to another, both included. */
export function falakRingSpan(render: Render, from: number, to: number, step = 2): FalakPoint[] {
  const span = (((to - from) % 360) + 360) % 360;
  const before = Array.from({ length: Math.ceil(span / step) }, (_, at) => from + at * step);
  return [...before, from + span].map((angle) => falakRingPoint(render, angle));
}

/** The whole ring on the stage, a closed line as x, y, x, y … */
export function falakRingLine(render: Render, fit: Fit): number[] {
  if (fit.scale <= 0) return [];
  return Array.from({ length: 360 }, (_, at) => onStage(falakRingPoint(render, at - 180), fit)).flatMap(
    ({ x, y }) => [x, y],
  );
}

/** The hour whose place on the ring is nearest to a point of the picture. */
export function falakHourAngleAt(render: Render, x: number, y: number): number {
  const squaredDistance = (angle: number) => {
    const point = falakRingPoint(render, angle);
    return (point.x - x) ** 2 + (point.y - y) ** 2;
  };
  const nearest = (angles: number[]) =>
    angles.reduce(
      (best, angle) => {
        const distance = squaredDistance(angle);
        return distance < best.distance ? { angle, distance } : best;
      },
      { angle: angles[0], distance: squaredDistance(angles[0]) },
    ).angle;
  let angle = nearest(Array.from({ length: 180 }, (_, at) => at * 2 - 180));
  for (let step = 1; step > 0.05; step /= 2) angle = nearest([angle, angle - step, angle + step]);
  return aroundNoon(angle);
}

export const falakScrubTime = (angle: number, dhuhr: Date): Date =>
  new Date(Number(dhuhr) + (aroundNoon(angle) / 360) * DAY_MS);

/** The hour of the nearest prayer within reach, or the angle itself. */
export function falakSnap(
  angle: number,
  gems: readonly Gem[],
  reach = FALAK_SNAP_DEGREES,
): { hourAngle: number; prayer: FardPrayer | null } {
  let snapped: { hourAngle: number; prayer: FardPrayer | null } = {
    hourAngle: aroundNoon(angle),
    prayer: null,
  };
  let least = reach;
  for (const { hourAngle, prayer } of gems) {
    const gap = Math.abs(aroundNoon(hourAngle - angle));
    if (gap > least) continue;
    least = gap;
    snapped = { hourAngle, prayer };
  }
  return snapped;
}

/** What a tap on a gem shows: the prayer's time just after the window before its iqamah has opened. */
export function falakGemMoment(
  start: Date,
  iqamah: Date | null,
  sampleMinutes: number,
  windowMs: number,
): Date {
  const at = iqamah ? Number(iqamah) : Number(start) + sampleMinutes * MINUTE_MS;
  return new Date(Math.max(Number(start), at - windowMs) + AFTER_OPENING_MS);
}

/** The hour between two others, the shorter way round: `from` at 0, `to` at 1. A `part` above 1 overshoots. */
export const falakGlideAngle = (from: number, to: number, part: number): number =>
  aroundNoon(from + aroundNoon(to - from) * part);

/** What of the dial can be touched, in px of the stage. Plain numbers, as the animation thread needs them. */
export type FalakGrabShape = {
  ring: readonly number[];
  gems: readonly (Point & { prayer: FardPrayer })[];
  bead: Point;
};
export type FalakGrab = { kind: 'gem'; prayer: FardPrayer } | { kind: 'ring' };

function distanceToSegment(x: number, y: number, ax: number, ay: number, bx: number, by: number) {
  'worklet';
  const length = (bx - ax) ** 2 + (by - ay) ** 2;
  const along = length > 0 ? ((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / length : 0;
  const at = Math.min(1, Math.max(0, along));
  return Math.hypot(x - ax - at * (bx - ax), y - ay - at * (by - ay));
}

/** Returns what a finger comes down on: the nearest gem, else the ring or the bead on it, else null. */
export function falakGrabAt({ ring, gems, bead }: FalakGrabShape, x: number, y: number): FalakGrab | null {
  'worklet';
  let prayer: FardPrayer | null = null;
  let least: number = FALAK_GRAB.gem;
  for (const gem of gems) {
    const away = Math.hypot(gem.x - x, gem.y - y);
    if (away > least) continue;
    least = away;
    prayer = gem.prayer;
  }
  if (prayer) return { kind: 'gem', prayer };
  if (Math.hypot(bead.x - x, bead.y - y) <= FALAK_GRAB.bead) return { kind: 'ring' };
  for (let at = 0; at < ring.length; at += 2) {
    const next = (at + 2) % ring.length;
    const away = distanceToSegment(x, y, ring[at], ring[at + 1], ring[next], ring[next + 1]);
    if (away <= FALAK_GRAB.ring) return { kind: 'ring' };
  }
  return null;
}

export function falakOnMoon(moon: FalakBox | null, fit: Fit, { x, y }: Point): boolean {
  if (!moon) return false;
  const from = onStage(moon, fit);
  const [right, bottom] = [from.x + moon.w * fit.scale, from.y + moon.h * fit.scale];
  const reach = FALAK_GRAB.moon;
  return x >= from.x - reach && x <= right + reach && y >= from.y - reach && y <= bottom + reach;
}
