import type { FalakBox } from './camera';
import { falakRingBox } from './dial';
import type { FalakRender, LabelRules } from './render';

type Point = { x: number; y: number };

/** `align` "right" ends at x, "left" begins there. `y` lies between the label's two lines. */
export type FalakLabel = Point & { align: 'left' | 'right' | 'center' };

/** Where the prayers' names stand: beside their gems left and right of the globe, else above or below them. */
export function falakRuleLabels(
  gems: readonly Point[],
  centre: Point,
  halfWidth: number,
  { side, besideGap, over, apart }: LabelRules,
  scale: number,
): FalakLabel[] {
  const labels: FalakLabel[] = [];
  for (const { x, y } of gems) {
    const aside = x - centre.x;
    if (Math.abs(aside) <= side * halfWidth) {
      labels.push({ x, y: y + (y < centre.y ? -over : over) * scale, align: 'center' });
      continue;
    }
    const label: FalakLabel =
      aside < 0
        ? { x: x - besideGap * scale, y, align: 'right' }
        : { x: x + besideGap * scale, y, align: 'left' };
    for (const placed of labels) {
      const close = placed.align === label.align && Math.abs(placed.y - label.y) < apart * scale;
      if (close) label.y = placed.y + apart * scale;
    }
    labels.push(label);
  }
  return labels;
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
