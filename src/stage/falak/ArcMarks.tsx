import { StyleSheet } from 'react-native';
import Svg, { Circle, Line, Path } from 'react-native-svg';
import type { EdgeMarks } from '@/core/stage/falak/marks';
import { FALAK_INSTRUMENTS } from '@/core/stage/falak/render';
import { color } from '@/src/ui/theme';
import { BEAD_COLOR, Gem, GlowingLine, Glows, PlaceDot, scaledSize, useGlowIds } from './mark-shapes';

type Props = { width: number; height: number; marks: EdgeMarks; progress: number };

/** The time from a prayer to its iqamah as an arc over the Earth's edge, and the place below it. */
export function ArcMarks({ width, height, marks, progress }: Props) {
  const glows = useGlowIds();
  const { arc, city } = marks;
  const { cx, cy, r, half, weight: scale } = arc;
  const at = (angle: number) => ({ x: cx + r * Math.sin(angle), y: cy - r * Math.cos(angle) });
  const path = (from: number, to: number) => {
    const [a, b] = [at(from), at(to)];
    return `M${a.x.toFixed(1)} ${a.y.toFixed(1)}A${r} ${r} 0 0 1 ${b.x.toFixed(1)} ${b.y.toFixed(1)}`;
  };
  const now = -half + 2 * half * progress;
  const head = at(now);
  const { gemCurrent, beadGlow, bead } = FALAK_INSTRUMENTS;
  const gem = { size: scaledSize(10, gemCurrent, scale), stroke: color.gold };
  return (
    <Svg width={width} height={height} pointerEvents="none" style={styles.marks}>
      <Glows {...glows} />
      <Path
        d={path(-half, half)}
        fill="none"
        stroke={color.goldLine}
        strokeWidth={scaledSize(0.75, 2.4, scale)}
        opacity={0.85}
      />
      {progress > 0 && <GlowingLine d={path(-half, now)} scale={scale} />}
      <Gem {...at(-half)} {...gem} fill={color.gold} />
      <Gem {...at(half)} {...gem} fill={progress >= 1 ? color.gold : '#0a2230'} />
      <Circle
        cx={head.x}
        cy={head.y}
        r={scaledSize(12, beadGlow * 1.6, scale)}
        fill={`url(#${glows.bead})`}
      />
      <Circle cx={head.x} cy={head.y} r={scaledSize(2.5, bead, scale)} fill={BEAD_COLOR} />
      {city && (
        <>
          <Line
            x1={city.x}
            y1={city.y - scaledSize(2, FALAK_INSTRUMENTS.city, scale)}
            x2={city.x}
            y2={city.y - PLACE_TICK}
            stroke={color.cream2}
            strokeWidth={0.75}
            opacity={0.8}
          />
          <PlaceDot {...city} scale={scale} min={2.5} />
        </>
      )}
    </Svg>
  );
}

/** The length of the line from a place up to its name. */
export const PLACE_TICK = 22;

const styles = StyleSheet.create({ marks: { position: 'absolute', left: 0, top: 0 } });
