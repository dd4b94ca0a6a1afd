import { memo } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Circle, Line } from 'react-native-svg';
import type { DialMarks as Marks } from '@/core/stage/falak/marks';
import { FALAK_INSTRUMENTS } from '@/core/stage/falak/render';
import { color } from '@/src/ui/theme';
import { useMoving } from './FalakHolder';
import { BEAD, Gem, Glows, Passed, PlaceDot, sized, useGlows } from './marks';

type Props = { width: number; height: number; unit: number; marks: Marks; scrubbing: boolean };

/** The day's prayers on the ring, the bead of the hour and the place under it. */
export const DialMarks = memo(function DialMarks({ width, height, unit, marks, scrubbing }: Props) {
  const glows = useGlows();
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
        strokeWidth={sized(0.75, FALAK_INSTRUMENTS.sunriseTick, unit)}
      />
      <Progress unit={unit} />
      <Gems gems={marks.gems} unit={unit} glow={glows.gem} />
      <Hour unit={unit} glow={glows.bead} grown={scrubbing ? 1.6 : 1} />
    </Svg>
  );
});

function Progress({ unit }: { unit: number }) {
  const points = useMoving()?.progress ?? [];
  if (points.length < 2) return null;
  const line = points.map(({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L');
  return <Passed d={`M${line}`} unit={unit} />;
}

const Gems = memo(function Gems({ gems, unit, glow }: { gems: Marks['gems']; unit: number; glow: string }) {
  const { gem, gemCurrent, gemGlowCurrent, colours } = FALAK_INSTRUMENTS;
  return gems.map(({ prayer, state, x, y }) => {
    if (state !== 'on') {
      const fill = state === 'past' ? colours.past : colours.upcoming;
      return <Gem key={prayer} x={x} y={y} size={sized(8, gem, unit)} fill={fill} stroke={fill} />;
    }
    return [
      <Circle key="glow" cx={x} cy={y} r={sized(8, gemGlowCurrent, unit)} fill={`url(#${glow})`} />,
      <Gem
        key={prayer}
        x={x}
        y={y}
        size={sized(10, gemCurrent, unit)}
        fill={colours.current}
        stroke={color.gold}
      />,
    ];
  });
});

function Hour({ unit, glow, grown }: { unit: number; glow: string; grown: number }) {
  const moving = useMoving();
  if (!moving) return null;
  const { bead, city } = moving;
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
            strokeWidth={sized(0.75, hand, unit)}
            opacity={0.6}
          />
          <Circle cx={city.x} cy={city.y} r={sized(8, cityGlow, unit)} fill={`url(#${glow})`} opacity={0.6} />
          <PlaceDot {...city} unit={unit} least={2} />
        </>
      )}
      <Circle cx={bead.x} cy={bead.y} r={sized(8, beadGlow, unit) * grown} fill={`url(#${glow})`} />
      <Circle cx={bead.x} cy={bead.y} r={sized(2, size, unit) * grown} fill={BEAD} />
    </>
  );
}

const styles = StyleSheet.create({ marks: { position: 'absolute', left: 0, top: 0 } });
