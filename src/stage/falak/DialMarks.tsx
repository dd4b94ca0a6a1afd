import { memo } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Circle, Line } from 'react-native-svg';
import type { DialMarks as Marks } from '@/core/stage/falak/marks';
import { FALAK_INSTRUMENTS } from '@/core/stage/falak/render';
import { color } from '@/src/ui/theme';
import { useHourMarks } from './FalakProvider';
import { BEAD_COLOR, Gem, GlowingLine, Glows, PlaceDot, scaledSize, useGlowIds } from './mark-shapes';

type Props = { width: number; height: number; scale: number; marks: Marks; isDragged: boolean };

/** The day's prayers on the ring, the bead of the hour and the place under it. */
export const DialMarks = memo(function DialMarks({ width, height, scale, marks, isDragged }: Props) {
  const glows = useGlowIds();
  const [from, to] = marks.sunrise;
  return (
    <Svg width={width} height={height} pointerEvents="none" style={styles.marks}>
      <Glows {...glows} />
      <Line
        x1={from.x}
        y1={from.y}
        x2={to.x}
        y2={to.y}
        stroke={color.cream3}
        strokeWidth={scaledSize(0.75, FALAK_INSTRUMENTS.sunriseTick, scale)}
      />
      <DayProgress scale={scale} />
      <Gems gems={marks.gems} scale={scale} glow={glows.gem} />
      <HourHand scale={scale} glow={glows.bead} beadScale={isDragged ? 1.6 : 1} />
    </Svg>
  );
});

function DayProgress({ scale }: { scale: number }) {
  const points = useHourMarks()?.progress ?? [];
  if (points.length < 2) return null;
  const line = points.map(({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L');
  return <GlowingLine d={`M${line}`} scale={scale} />;
}

const Gems = memo(function Gems({ gems, scale, glow }: { gems: Marks['gems']; scale: number; glow: string }) {
  const { gem, gemCurrent, gemGlowCurrent, colours } = FALAK_INSTRUMENTS;
  return gems.map(({ prayer, state, x, y }) => {
    if (state !== 'on') {
      const fill = state === 'past' ? colours.past : colours.upcoming;
      return <Gem key={prayer} x={x} y={y} size={scaledSize(8, gem, scale)} fill={fill} stroke={fill} />;
    }
    return [
      <Circle key="glow" cx={x} cy={y} r={scaledSize(8, gemGlowCurrent, scale)} fill={`url(#${glow})`} />,
      <Gem
        key={prayer}
        x={x}
        y={y}
        size={scaledSize(10, gemCurrent, scale)}
        fill={colours.current}
        stroke={color.gold}
      />,
    ];
  });
});

function HourHand({ scale, glow, beadScale }: { scale: number; glow: string; beadScale: number }) {
  const hourMarks = useHourMarks();
  if (!hourMarks) return null;
  const { bead, city } = hourMarks;
  const { hand, cityGlow, beadGlow, bead: size } = FALAK_INSTRUMENTS;
  return (
    <>
      {city && (
        <>
          <Line
            x1={city.x}
            y1={city.y}
            x2={bead.x}
            y2={bead.y}
            stroke={color.gold}
            strokeWidth={scaledSize(0.75, hand, scale)}
            opacity={0.6}
          />
          <Circle
            cx={city.x}
            cy={city.y}
            r={scaledSize(8, cityGlow, scale)}
            fill={`url(#${glow})`}
            opacity={0.6}
          />
          <PlaceDot {...city} scale={scale} min={2} />
        </>
      )}
      <Circle cx={bead.x} cy={bead.y} r={scaledSize(8, beadGlow, scale) * beadScale} fill={`url(#${glow})`} />
      <Circle cx={bead.x} cy={bead.y} r={scaledSize(2, size, scale) * beadScale} fill={BEAD_COLOR} />
    </>
  );
}

const styles = StyleSheet.create({ marks: { position: 'absolute', left: 0, top: 0 } });
