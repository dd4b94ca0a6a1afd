import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { illumination } from '@/core/reader/illumination';
import { color } from '@/src/ui/theme';

/** The border of stars around an opening page. */
export const Illumination = memo(
  ({ width, height, size }: { width: number; height: number; size: number }) => {
    if (width < 4 * size || height < 4 * size) return null;
    const { tile, stars } = illumination(width, height, size);
    return (
      <View style={styles.border}>
        <Svg width={width} height={height}>
          <Path d={stars} fill={color.goldLine} fillOpacity={0.75} fillRule="evenodd" />
          <Rect
            x={tile.width + 1}
            y={tile.height + 1}
            width={width - 2 * tile.width - 2}
            height={height - 2 * tile.height - 2}
            rx={2}
            fill="none"
            stroke={color.goldLine}
            strokeOpacity={0.6}
          />
        </Svg>
      </View>
    );
  },
);

const styles = StyleSheet.create({
  border: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
