import type { Point } from '@/core/geometry';
import {
  type FalakGrab,
  type FalakGrabShape,
  falakGrabAt,
  falakRingLine,
  falakRingPoint,
  type Gem,
  onStage,
} from '@/core/stage/falak/dial';
import type { Fit } from '@/core/stage/falak/placement';
import type { FalakRender } from '@/core/stage/falak/render';

// What a touch takes hold of, for a dial that is known by its hours alone.

type Render = Pick<FalakRender, 'frame' | 'camera'>;
type Dial = {
  gems: readonly Gem[];
  /** As an hour angle. */
  bead: number;
};

export function falakGrabShape(
  render: Render,
  fit: Fit,
  { gems, bead }: Dial,
  ring = falakRingLine(render, fit),
): FalakGrabShape {
  const at = (angle: number) => onStage(falakRingPoint(render, angle), fit);
  return { ring, gems: gems.map(({ prayer, hourAngle }) => ({ prayer, ...at(hourAngle) })), bead: at(bead) };
}

export const falakGrab = (render: Render, fit: Fit, { x, y }: Point, dial: Dial): FalakGrab | null =>
  falakGrabAt(falakGrabShape(render, fit, dial), x, y);
