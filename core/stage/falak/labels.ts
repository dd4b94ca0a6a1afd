import type { LabelRules } from './render';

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
