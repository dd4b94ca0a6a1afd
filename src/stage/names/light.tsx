import { Image, type ImageSource } from 'expo-image';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  type CSSAnimationKeyframes,
  type CSSAnimationProperties,
  cubicBezier,
} from 'react-native-reanimated';
import { NAMES_RAYS } from '@/src/assets/names/pictures';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import type { Mote } from './motes';

// The light around a Name: a halo that breathes, rays that turn behind it, and motes.

export const Picture = ({ source, testID }: { source: ImageSource; testID?: string }) => (
  <Image testID={testID} source={source} contentFit="fill" cachePolicy="memory" style={styles.fill} />
);

const EASE_OUT = cubicBezier(0.33, 1, 0.68, 1);
const EASE_IN_OUT = cubicBezier(0.37, 0, 0.63, 1);

const HALO: GradientSpec = {
  radial: { at: [0.5, 0.5], radius: [0.5, 0.5] },
  stops: [
    [0, '#ffd696', 0.3],
    [0.45, '#ffc878', 0.12],
    [1, '#ffc878', 0],
  ],
};
const AT_REST = { opacity: 0.75, transform: [{ scale: 0.97 }] };
const BREATH = {
  animationName: { from: AT_REST, to: { opacity: 1, transform: [{ scale: 1.03 }] } },
  animationDuration: 3500,
  animationIterationCount: 'infinite',
  animationDirection: 'alternate',
  animationTimingFunction: EASE_IN_OUT,
} as const;
const FLARE = {
  animationName: {
    '0%': { opacity: 0, transform: [{ scale: 0.62 }] },
    '33%': { opacity: 1, transform: [{ scale: 1.11 }] },
    '100%': { opacity: 1, transform: [{ scale: 1 }] },
  },
  animationDuration: 2600,
  animationTimingFunction: EASE_OUT,
  animationFillMode: 'both',
} as const;

export const Halo = ({
  w,
  h,
  isAnimated,
  flares,
}: {
  w: number;
  h: number;
  isAnimated: boolean;
  flares: boolean;
}) => (
  <Animated.View
    testID="home.names.halo"
    style={[styles.out, around(w, h, 1.5 * w, 1.35 * h), flares && FLARE]}
  >
    <Animated.View style={[styles.fill, AT_REST, isAnimated && BREATH]}>
      <Gradient spec={HALO} />
    </Animated.View>
  </Animated.View>
);

const turning = (degrees: number) =>
  ({
    animationName: {
      from: { transform: [{ rotate: '0deg' }] },
      to: { transform: [{ rotate: `${degrees}deg` }] },
    },
    animationDuration: '160s',
    animationIterationCount: 'infinite',
    animationTimingFunction: 'linear',
  }) as const;
const TURNS = [
  { ...turning(360), opacity: 1 },
  { ...turning(-250), opacity: 0.7 },
];

export const Rays = ({ side, w, h }: { side: number; w: number; h: number }) => (
  <View style={[styles.out, styles.rays, around(w, h, side, side)]}>
    {TURNS.map((turn) => (
      <Animated.View key={turn.opacity} style={[styles.fill, turn]}>
        <Picture source={NAMES_RAYS} />
      </Animated.View>
    ))}
  </View>
);

/** A box of this size, centred on the writing. */
const around = (w: number, h: number, width: number, height: number) => ({
  left: (w - width) / 2,
  top: (h - height) / 2,
  width,
  height,
});

export const Motes = ({
  motes,
  w,
  h,
  drift = false,
}: {
  motes: readonly Mote[];
  w: number;
  h: number;
  drift?: boolean;
}) => (
  <View style={[styles.out, { left: -0.1 * w, top: -0.14 * h, width: 1.2 * w, height: 1.28 * h }]}>
    {motes.map((mote) => (
      <Animated.View
        key={`${mote.x} ${mote.y}`}
        testID={drift ? undefined : 'home.names.burst'}
        style={[styles.mote, lightOf(mote), flight(mote, drift)]}
      />
    ))}
  </View>
);

const lightOf = ({ x, y, size }: Mote): ViewStyle => ({
  left: `${x * 100}%`,
  top: `${y * 100}%`,
  width: size,
  height: size,
  borderRadius: size / 2,
  boxShadow: `0 0 ${1.6 * size}px ${0.5 * size}px rgba(255, 196, 110, 0.55)`,
});

function flight({ dx, dy, delay, duration, opacity }: Mote, drift: boolean): CSSAnimationProperties {
  const from = {
    opacity: 0,
    transform: [{ translateX: 0 }, { translateY: 0 }, { scale: drift ? 0.6 : 0.4 }],
  };
  const to = { opacity: 0, transform: [{ translateX: dx }, { translateY: dy }, { scale: drift ? 1 : 1.1 }] };
  const bright: CSSAnimationKeyframes = drift
    ? { '25%': { opacity }, '75%': { opacity } }
    : { '20%': { opacity } };
  return {
    animationName: { '0%': from, ...bright, '100%': to },
    animationDuration: duration,
    animationDelay: delay,
    animationIterationCount: drift ? ('infinite' as const) : 1,
    animationTimingFunction: drift ? EASE_IN_OUT : EASE_OUT,
    animationFillMode: 'both' as const,
  };
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill },
  out: { position: 'absolute' },
  rays: { opacity: 0.55 },
  mote: { position: 'absolute', opacity: 0, backgroundColor: '#ffeccb' },
});
