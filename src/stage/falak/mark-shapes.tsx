import { useId } from 'react';
import { Circle, Defs, Path, Polygon, RadialGradient, Stop } from 'react-native-svg';
import type { Point } from '@/core/geometry';
import { FALAK_INSTRUMENTS } from '@/core/stage/falak/render';
import { color } from '@/src/ui/theme';

// The shapes that the marks of the dial and of the arc have in common.

/** Converts a size from px of the pictures to px of the stage, where it is at least `min`. */
export const scaledSize = (min: number, size: number, scale: number) => Math.max(min, size * scale);

/** Gradients are found by their ids in the whole page, so each drawing needs ids of its own. */
export const useGlowIds = () => {
  const id = useId();
  return { bead: `${id}bead`, gem: `${id}gem` };
};

export const Glows = ({ bead, gem }: ReturnType<typeof useGlowIds>) => (
  <Defs>
    <Glow id={bead} core={GLOW_COLOR} />
    <Glow id={gem} core={FALAK_INSTRUMENTS.colours.current} />
  </Defs>
);

const GLOW_COLOR = '#ffe9c2';
export const BEAD_COLOR = '#fff6e2';

const Glow = ({ id, core }: { id: string; core: string }) => (
  <RadialGradient id={id}>
    <Stop offset={0} stopColor={core} stopOpacity={0.9} />
    <Stop offset={0.3} stopColor={color.gold} stopOpacity={0.35} />
    <Stop offset={1} stopColor={color.gold} stopOpacity={0} />
  </RadialGradient>
);

type GemProps = Point & { size: number; fill: string; stroke: string };

/** Two squares, one turned over the other: a star of eight points. */
export const Gem = ({ x, y, size, ...look }: GemProps) =>
  [45, 0].map((turn) => (
    <Polygon key={turn} points={square(x, y, size / 2, turn)} strokeWidth={0.8} {...look} />
  ));

function square(x: number, y: number, r: number, turn: number) {
  return [0, 90, 180, 270]
    .map((corner) => ((turn + corner) * Math.PI) / 180)
    .map((angle) => `${(x + r * Math.sin(angle)).toFixed(1)},${(y - r * Math.cos(angle)).toFixed(1)}`)
    .join(' ');
}

/** A glowing line along the time that has passed. */
export const GlowingLine = ({ d, scale }: { d: string; scale: number }) => {
  const { progress, progressHalos } = FALAK_INSTRUMENTS;
  const line = { d, fill: 'none', stroke: color.gold, strokeLinecap: 'round' } as const;
  return (
    <>
      {progressHalos.map(({ width, opacity }) => (
        <Path key={width} {...line} strokeWidth={scaledSize(0.75, width, scale)} opacity={opacity} />
      ))}
      <Path {...line} strokeWidth={scaledSize(1.2, progress, scale)} />
    </>
  );
};

export const PlaceDot = ({ x, y, scale, min }: Point & { scale: number; min: number }) => (
  <Circle
    cx={x}
    cy={y}
    r={scaledSize(min, FALAK_INSTRUMENTS.city, scale)}
    fill={BEAD_COLOR}
    stroke={color.night}
    strokeWidth={scaledSize(0.6, FALAK_INSTRUMENTS.cityEdge, scale)}
  />
);
