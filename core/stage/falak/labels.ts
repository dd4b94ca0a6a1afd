import type { Point } from '@/core/geometry';
import type { FalakBox } from './camera';
import type { LabelRules } from './render';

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

/** Where room for a label is looked for: in degrees around its gem from outwards on, and in px farther off. */
const ANGLES = [0, 25, -25, 50, -50, 80, -80, 110, -110, 145, -145, 180];
const DISTANCES = [0, 8, 16, 24, 36, 48, 64];
const FROM_GEM = 14;
const CLEARANCE = 10;

/**
 * The middles of labels that lie neither on one another nor on a gem, each near its own. Needed where the rules of
 * the render fail: in the far north maghrib, isha and fajr fall into one hour.
 */
export function falakGemLabels(
  gems: readonly Point[],
  centre: Point,
  label: { w: number; h: number },
  bounds: FalakBox,
  obstacles = gems,
): Point[] {
  const within = ({ x, y }: Point): Point => ({
    x: Math.max(bounds.x + label.w / 2, Math.min(x, bounds.x + bounds.w - label.w / 2)),
    y: Math.max(bounds.y + label.h / 2, Math.min(y, bounds.y + bounds.h - label.h / 2)),
  });
  const overlap = (a: Point, b: Point, x: number, y: number) =>
    Math.abs(a.x - b.x) < x && Math.abs(a.y - b.y) < y;
  const labels: Point[] = [];
  for (const gem of gems) {
    const length = Math.hypot(gem.x - centre.x, gem.y - centre.y) || 1;
    const outwards = { x: (gem.x - centre.x) / length, y: (gem.y - centre.y) / length };
    const places = ANGLES.flatMap((degrees) => {
      const [sin, cos] = [Math.sin, Math.cos].map((of) => of((degrees * Math.PI) / 180));
      const way = { x: outwards.x * cos - outwards.y * sin, y: outwards.x * sin + outwards.y * cos };
      return DISTANCES.map((more) => {
        const away = FROM_GEM + more + (Math.abs(way.x) * label.w) / 2 + (Math.abs(way.y) * label.h) / 2;
        return within({ x: gem.x + way.x * away, y: gem.y + way.y * away });
      });
    });
    const alone = places.filter(
      (place) => !labels.some((placed) => overlap(place, placed, label.w, label.h)),
    );
    const free = alone.find(
      (place) =>
        !obstacles.some((other) => overlap(place, other, label.w / 2 + CLEARANCE, label.h / 2 + CLEARANCE)),
    );
    labels.push(free ?? alone[0] ?? places[0]);
  }
  return labels;
}
