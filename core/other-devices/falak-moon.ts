import type { Point } from '@/core/geometry';
import type { FalakBox } from '@/core/stage/falak/camera';
import { falakRingPoint } from '@/core/stage/falak/dial';
import type { FalakRender } from '@/core/stage/falak/render';

/** The room that the ring takes in the picture. */
export function falakRingBox(render: FalakRender): FalakBox {
  const points = Array.from({ length: 72 }, (_, at) => falakRingPoint(render, at * 5 - 180));
  const [xs, ys] = [points.map(({ x }) => x), points.map(({ y }) => y)];
  const [x, y] = [Math.min(...xs), Math.min(...ys)];
  return { x, y, w: Math.max(...xs) - x, h: Math.max(...ys) - y };
}

/** The room in the picture that the ring takes together with its Moon. */
export function falakDialFocus(render: FalakRender, moonIndex: number): FalakBox {
  const ring = falakRingBox(render);
  const moon = render.moon[moonIndex] ?? ring;
  const [x, y] = [Math.min(ring.x, moon.x), Math.min(ring.y, moon.y)];
  return {
    x,
    y,
    w: Math.max(ring.x + ring.w, moon.x + moon.w) - x,
    h: Math.max(ring.y + ring.h, moon.y + moon.h) - y,
  };
}

type MoonLabel = Point & { above: boolean; beside: boolean };

/**
 * Where the Moon's name stands, between `x0` and `x1`: over a Moon above `divide`, else under it, or beside it where
 * the name would reach below `lowest`.
 */
export function falakMoonLabel(
  { x, y, w, h }: FalakBox,
  divide: number,
  x0: number,
  x1: number,
  width: number,
  gap = 6,
  lowest = Number.POSITIVE_INFINITY,
  height = 0,
): MoonLabel {
  const half = width / 2 + 12;
  const within = (at: number) => Math.max(x0 + half, Math.min(at, x1 - half));
  const middle = y + h / 2;
  const above = middle < divide;
  const under = y + h + gap;
  if (above || under + height <= lowest) {
    return { x: within(x + w / 2), y: above ? y - gap : under, above, beside: false };
  }
  const toRight = x1 - (x + w) >= x - x0;
  const aside = toRight ? x + w + gap + width / 2 : x - gap - width / 2;
  return { x: within(aside), y: middle, above, beside: true };
}
