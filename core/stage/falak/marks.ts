import type { Point } from '@/core/geometry';
import type { FardPrayer } from '@/core/prayer/terms';
import { type FalakFit, falakStageFit } from '@/core/stage/world-fit';
import { type FalakBox, falakOnFrame, type Size } from './camera';
import { falakPlacePoint, falakRingPoint, falakRingSpan, onStage } from './dial';
import { type FalakLabel, falakGemLabels, falakRuleLabels } from './labels';
import type { Fit } from './placement';
import { type FalakRegion, falakRegionCity } from './regions';
import { FALAK_INSTRUMENTS, type FalakRender } from './render';
import type { FalakGem } from './view';

/** The marks that stay for a whole day, in px of the stage. */
export type DialMarks = {
  gems: (FalakGem & Point)[];
  labels: FalakLabel[];
  /** The two ends of a short line across the ring. */
  sunrise: [Point, Point];
};

/** The marks that move with the hour. */
export type HourMarks = {
  bead: Point;
  /** The user's place on the globe; null while it is on the far side. */
  city: Point | null;
  /** The part of the ring from the current prayer to the bead. */
  progress: Point[] | null;
};

/** The least distance of a name beside its gem, in px. */
const LABEL_BESIDE = 9;
/** The least distances over a gem and between two names, and the height of a line, in type sizes. */
const LABEL_OVER = 1.8;
const LABEL_APART = 2.6;
const LABEL_LINE = 1.25;

/** Where the dial stands above its words. On a small dial the name over the highest gem needs more room. */
export function dialFit(
  render: FalakRender,
  stage: Size,
  top: number,
  bottom: number,
  wordsHeight: number,
  labelSize: number,
): FalakFit {
  const fitBelow = (y: number) => falakStageFit(stage, render.frame, render.dialBox, y, bottom, wordsHeight);
  return fitBelow(top + Math.max(0, top - highestLabel(render, fitBelow(top), labelSize)));
}

/** Dhuhr's gem is the highest of the ring, and its name stands over it. */
export function highestLabel(render: FalakRender, fit: Fit, labelSize: number): number {
  const gem = onStage(falakRingPoint(render, 0), fit);
  return gem.y - Math.max(render.labels.over * fit.scale, LABEL_OVER * labelSize) - LABEL_LINE * labelSize;
}

export function dialMarks(
  render: FalakRender,
  fit: Fit,
  gems: readonly FalakGem[],
  sunrise: number,
  /** Where the prayers' names may stand, and their type size. */
  labelRoom: FalakBox,
  labelSize: number,
): DialMarks {
  const { camera, earthCentre, labels } = render;
  const at = (angle: number, ring?: number) => onStage(falakRingPoint(render, angle, ring), fit);
  const placed = gems.map((gem) => ({ ...gem, ...at(gem.hourAngle) }));
  // On a small dial the names keep the room that they need.
  const rules = {
    ...labels,
    besideGap: Math.max(labels.besideGap, LABEL_BESIDE / fit.scale),
    over: Math.max(labels.over, (LABEL_OVER * labelSize) / fit.scale),
    apart: Math.max(labels.apart, (LABEL_APART * labelSize) / fit.scale),
  };
  const centre = onStage({ x: earthCentre[0], y: earthCentre[1] }, fit);
  const ruled = falakRuleLabels(placed, centre, labels.halfWidth * fit.scale, rules, fit.scale);
  const size = { w: LABEL_EM.w * labelSize, h: LABEL_EM.h * labelSize };
  const earth = pointsOnDisc(centre, (labels.halfWidth / camera.ring) * fit.scale);
  return {
    gems: placed,
    labels: collide(ruled, size, labelRoom.y + labelRoom.h)
      ? falakGemLabels(placed, centre, size, labelRoom, [...placed, ...earth]).map((middle) => ({
          ...middle,
          align: 'center',
        }))
      : ruled,
    sunrise: [
      at(sunrise, camera.ring - FALAK_INSTRUMENTS.sunriseTickIn),
      at(sunrise, camera.ring + FALAK_INSTRUMENTS.sunriseTickOut),
    ],
  };
}

/** Points all over a disc. A label that keeps clear of them stands beside the disc. */
const pointsOnDisc = ({ x, y }: Point, radius: number): Point[] =>
  [0, 0.7].flatMap((part) =>
    Array.from({ length: part ? 8 : 1 }, (_, at) => ({
      x: x + part * radius * Math.cos((at * Math.PI) / 4),
      y: y + part * radius * Math.sin((at * Math.PI) / 4),
    })),
  );

/** A label's size in parts of its type's: "12:34 PM" under a name. */
const LABEL_EM = { w: 4.6, h: 2.5 };

type LabelSize = { w: number; h: number };

/** The middles of labels, which may be aligned to a side. */
function middlesOf(labels: readonly FalakLabel[], { w }: LabelSize): Point[] {
  const aside = { left: w / 2, center: 0, right: -w / 2 };
  return labels.map(({ x, y, align }) => ({ x: x + aside[align], y }));
}

/** Whether a label lies on another, or reaches below `lowest`. */
function collide(labels: readonly FalakLabel[], { w, h }: LabelSize, lowest: number): boolean {
  const middles = middlesOf(labels, { w, h });
  return middles.some(
    (a, at) =>
      a.y + h / 2 > lowest ||
      middles.slice(at + 1).some((b) => Math.abs(a.x - b.x) < w && Math.abs(a.y - b.y) < h - 1),
  );
}

/** Whether the Moon stands behind a prayer's name or time, which can't be read on its bright side. */
export function isBehindLabel(
  moon: FalakBox,
  fit: Fit,
  labels: readonly FalakLabel[],
  labelSize: number,
): boolean {
  const size = { w: LABEL_EM.w * labelSize, h: LABEL_EM.h * labelSize };
  const { left, top, width } = boxOnStage(moon, fit);
  const radius = width / 2;
  return middlesOf(labels, size).some(({ x, y }) => {
    const beside = Math.abs(x - left - radius) - size.w / 2;
    const above = Math.abs(y - top - radius) - size.h / 2;
    return Math.hypot(Math.max(0, beside), Math.max(0, above)) < 0.7 * radius;
  });
}

export function hourMarks(
  render: FalakRender,
  fit: Fit,
  hour: number,
  latitude: number,
  running: FalakGem | undefined,
): HourMarks {
  const city = falakPlacePoint(render, hour, latitude);
  return {
    bead: onStage(falakRingPoint(render, hour), fit),
    city: city.near ? onStage(city, fit) : null,
    progress: running
      ? falakRingSpan(render, running.hourAngle, hour).map((point) => onStage(point, fit))
      : null,
  };
}

/** The marks over the picture that a dive ends on: the window from the prayer to its iqamah, and the user's place. */
export type EdgeMarks = {
  arc: { cx: number; cy: number; r: number; half: number; weight: number };
  city: Point | null;
};

export function edgeMarks(
  render: FalakRender,
  fit: Fit,
  prayer: FardPrayer,
  region: FalakRegion | null,
  { lat, lng }: { lat: number; lng: number },
): EdgeMarks {
  const { arc, frame, diveCity, set } = render;
  const centre = onStage({ x: arc.cx, y: arc.cy }, fit);
  const marks = (city: Point | null): EdgeMarks => ({
    arc: {
      cx: centre.x,
      cy: centre.y,
      r: arc.r * fit.scale,
      half: arc.half,
      weight: arc.weight * fit.scale,
    },
    city: city && onStage(city, fit),
  });
  const hold = region?.sets[set]?.holds[prayer];
  const cityPoint = region && falakRegionCity(region, set, prayer, lat, lng);
  if (!hold || !cityPoint) {
    // The built-in region comes without cameras, but its pictures are known.
    const [x, y] = diveCity[prayer];
    return marks(region?.id === 'zadovizuvi' ? { x, y } : null);
  }
  const city = falakOnFrame(hold.camera, frame, cityPoint);
  const inside = city.x >= 0 && city.x <= frame.w && city.y >= 0 && city.y <= frame.h;
  return marks(city.near && inside ? { x: city.x, y: city.y } : null);
}

/** A box of the picture on the stage. */
export const boxOnStage = ({ x, y, w, h }: FalakBox, fit: Fit) => ({
  left: x * fit.scale + fit.left,
  top: y * fit.scale + fit.top,
  width: w * fit.scale,
  height: h * fit.scale,
});
