import type { ComponentProps } from 'react';
import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import Animated, { Extrapolation, interpolate, useAnimatedStyle } from 'react-native-reanimated';
import { UPRIGHT_TEXT_CAP } from '@/core/home/hero-fit';
import { Text } from '@/src/platform/text';
import { Gradient } from '@/src/ui/Gradient';
import { roundToPixel } from '@/src/ui/round-to-pixel';
import { color, stageEdge } from '@/src/ui/theme';
import { ORNAMENT_FADE_IN, ORNAMENT_FADE_OUT } from './skies';
import type { Shift } from './world-frame';

/** How much further than its world a layer travels, in px: the main word 3, its times 2, what stands around it 1. */
const DEPTH_PX = { 1: 28, 2: 64, 3: 110 } as const;

type LayerProps = ViewProps & { shift: Shift; depth: keyof typeof DEPTH_PX };

/** Moves further than the world around it while the stage turns, which gives depth. */
export function Layer({ shift, depth, style, ...view }: LayerProps) {
  const { pos, inputRange, outputRange } = shift;
  const moved = useAnimatedStyle(() => {
    const aside = interpolate(pos.value, inputRange, outputRange, Extrapolation.CLAMP);
    return { transform: [{ translateX: roundToPixel(aside * DEPTH_PX[depth]) }] };
  });
  return <Animated.View style={[styles.layer, style, moved]} {...view} />;
}

/** Text that is readable over pictures. */
export const StageText = ({ style, ...text }: ComponentProps<typeof Text>) => (
  <Text maxFontSizeMultiplier={UPRIGHT_TEXT_CAP} style={[styles.text, style]} {...text} />
);

export const Ornament = () => (
  <View style={styles.ornament}>
    <Gradient spec={ORNAMENT_FADE_IN} style={styles.line} />
    <View style={styles.stone} />
    <Gradient spec={ORNAMENT_FADE_OUT} style={styles.line} />
  </View>
);

const styles = StyleSheet.create({
  // Otherwise the whole world would be repainted at each step of a turn.
  layer: { willChange: 'transform' } as ViewStyle,
  text: { ...stageEdge, color: color.cream },
  ornament: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    marginVertical: 16,
  },
  line: { width: 74, height: 1 },
  stone: {
    width: 7,
    height: 7,
    borderWidth: 1,
    borderColor: color.goldLine,
    transform: [{ rotate: '45deg' }],
  },
});
