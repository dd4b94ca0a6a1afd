import { Image } from 'expo-image';
import { useEffect, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Circle, G, Path } from 'react-native-svg';
import { CALENDAR_GLIDE_MS, moonDarkPath, moonGlideAt, moonGlideStep, moonLit } from '@/core/stage/moon';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { color } from '@/src/ui/theme';

type Props = {
  /** Degrees from the Sun: 0 new, 180 full. */
  elongation: number;
  /** Upside down, as seen from the southern half of the Earth. */
  turned: boolean;
  size: number;
  /** Shows a new phase at once. */
  reducedMotion: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** The Moon in one of its phases, and in the glow of its lit part. */
export function MoonDisc({ elongation, turned, size, reducedMotion, style, testID }: Props) {
  const phase = useGlide(elongation, reducedMotion);
  const dark = moonDarkPath(phase);
  return (
    <View testID={testID} aria-hidden pointerEvents="none" style={[{ width: size, height: size }, style]}>
      <View
        testID="calendar.moon.glow"
        style={[styles.glow, { inset: -0.32 * size, opacity: 0.04 + 0.22 * moonLit(phase) }]}
      >
        <Gradient spec={GLOW} />
      </View>
      <View
        testID="calendar.moon.disc"
        style={[styles.disc, { borderRadius: size / 2 }, turned && styles.turned]}
      >
        <Image
          testID="calendar.moon.picture"
          source={require('@/src/assets/moon/full.jpg')}
          contentFit="cover"
          cachePolicy="memory"
          style={styles.fill}
        />
        <Svg viewBox="-100 -100 200 200" width={size} height={size} style={styles.fill}>
          <G fill="none" stroke={MOON_SHADOW} strokeLinejoin="round">
            <Path d={dark} strokeWidth={7} opacity={0.22} />
            <Path d={dark} strokeWidth={3.5} opacity={0.38} />
          </G>
          <Path testID="calendar.moon.shade" d={dark} fill={MOON_SHADOW} opacity={MOON_SHADOW_OPACITY} />
        </Svg>
      </View>
      <Svg viewBox="-100 -100 200 200" width={size} height={size} style={styles.fill}>
        <Circle r={99.4} fill="none" stroke={color.cream} strokeWidth={1.2} opacity={0.13} />
      </Svg>
    </View>
  );
}

const MOON_SHADOW = '#040c15';
const MOON_SHADOW_OPACITY = 0.93;
/** A smaller change, such as that of a minute, needs no glide. */
const GLIDE_FROM = 2;

const GLOW: GradientSpec = {
  radial: { at: [0.5, 0.5], radius: [0.5, 0.5] },
  stops: [
    [0, color.cream, 1],
    [0.56, color.cream, 1],
    [0.68, color.cream, 0.62],
    [0.82, color.cream, 0.22],
    [1, color.cream, 0],
  ],
};

/** The phase to draw, on its way to the one that is given. */
function useGlide(elongation: number, reducedMotion: boolean) {
  const [shown, setShown] = useState(elongation);
  const last = useRef(elongation);
  useEffect(() => {
    const show = (next: number) => {
      last.current = next;
      setShown(next);
    };
    const from = last.current;
    if (reducedMotion || Math.abs(moonGlideStep(from, elongation)) < GLIDE_FROM) return show(elongation);
    const began = Date.now();
    let frame = requestAnimationFrame(function step() {
      const progress = Math.min(1, (Date.now() - began) / CALENDAR_GLIDE_MS);
      show(moonGlideAt(from, elongation, progress));
      if (progress < 1) frame = requestAnimationFrame(step);
    });
    return () => cancelAnimationFrame(frame);
  }, [elongation, reducedMotion]);
  return shown;
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill },
  glow: { position: 'absolute' },
  disc: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: MOON_SHADOW },
  turned: { transform: [{ rotate: '180deg' }] },
});
