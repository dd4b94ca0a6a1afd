import { Image, type ImageSource } from 'expo-image';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  type CSSAnimationKeyframes,
  type CSSAnimationProperties,
  cubicBezier,
  interpolate,
  useAnimatedStyle,
} from 'react-native-reanimated';
import { NAMES_PAD } from '@/core/stage/names';
import { NAMES_PICTURES, NAMES_RAYS } from '@/src/assets/names/pictures';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { Tap } from '@/src/ui/Tap';
import type { Shift } from '../frame';
import { BURST, DRIFTING, type Mote } from './motes';

type Props = {
  /** Of the Name. */
  number: number;
  label: string;
  hint: string;
  /** The box of the writing; its light reaches beyond. */
  w: number;
  h: number;
  live: boolean;
  shift: Shift;
  /** How often it has been written anew; 0 while it stands as it is. */
  written: number;
  onWrite: () => void;
};

/**
 * A Name in gold. While it lives, rays turn behind it, a halo breathes, motes rise and a sheen passes through its
 * letters. All of it are the browser's or the phone's own animations: no script runs for them.
 */
export function NameArt({ number, label, hint, w, h, live, shift, written, onWrite }: Props) {
  const [gold, glow, mask] = NAMES_PICTURES[number - 1];
  const pad = Math.max(w, h) * NAMES_PAD;
  const art = { width: w + 2 * pad, height: h + 2 * pad };
  const halo = <Halo key={`halo.${written}`} w={w} h={h} live={live} rises={written > 0} />;
  return (
    <Tap
      testID="home.names.picture"
      role="img"
      aria-label={label}
      accessibilityHint={live ? hint : undefined}
      disabled={!live}
      onPress={onWrite}
      style={{ width: w, height: h }}
    >
      <View aria-hidden pointerEvents="none" style={styles.fill}>
        {live && (
          <Light shift={shift}>
            <Rays side={1.9 * Math.max(w, h)} w={w} h={h} />
          </Light>
        )}
        {live ? <Light shift={shift}>{halo}</Light> : halo}
        {live && (
          <Light shift={shift}>
            <Motes motes={DRIFTING} w={w} h={h} drift />
          </Light>
        )}
        {written > 0 && <Motes key={`burst.${written}`} motes={BURST} w={w} h={h} />}
        <Written key={`art.${written}`} pad={pad} {...art} anew={written > 0}>
          <Picture source={glow} />
          <Picture source={gold} testID="home.names.gold" />
          {live && (
            <Light shift={shift}>
              {SHEEN.map((band) => (
                <Sheen key={band.width} source={mask} art={art} {...band} />
              ))}
            </Light>
          )}
        </Written>
      </View>
    </Tap>
  );
}

/** The share of a turn after which the light is out. */
const LIGHT_ENDS = 0.08;

/** What moves by itself goes out as its world turns away: its many layers would make the turn stutter. */
function Light({ shift, children }: { shift: Shift; children: ReactNode }) {
  const { pos, inputRange, outputRange } = shift;
  const style = useAnimatedStyle(() => {
    const away = Math.abs(interpolate(pos.value, inputRange, outputRange, 'clamp'));
    const light = Math.max(0, 1 - away / LIGHT_ENDS);
    return { opacity: light, display: light > 0 ? 'flex' : 'none' };
  });
  return <Animated.View style={[styles.fill, style]}>{children}</Animated.View>;
}

/** How often the Name on show has been written anew. Whatever stops its life leaves it whole. */
export function useWriting(live: boolean, number: number) {
  const key = live ? number : 0;
  const [writing, setWriting] = useState({ key, written: 0 });
  if (writing.key !== key) setWriting({ key, written: 0 });
  const write = () => setWriting(({ written }) => ({ key, written: written + 1 }));
  return [writing.key === key ? writing.written : 0, write] as const;
}

const WRITE_MS = 2100;
/** When the words under the Name come back. */
export const WORDS_AT = 1500;
export const WORDS_MS = 900;

const SLOWING = cubicBezier(0.33, 1, 0.68, 1);
const SWAYING = cubicBezier(0.37, 0, 0.63, 1);
const PEN = cubicBezier(0.55, 0.1, 0.3, 1);

/** Shown only right of the pen, which moves as the writing does. The window slides in, and its content stays in place. */
function Written({
  pad,
  width,
  height,
  anew,
  children,
}: {
  pad: number;
  width: number;
  height: number;
  anew: boolean;
  children: ReactNode;
}) {
  const slide = (from: number) =>
    anew && {
      animationName: { from: { transform: [{ translateX: from }] }, to: { transform: [{ translateX: 0 }] } },
      animationDuration: WRITE_MS,
      animationTimingFunction: PEN,
      animationFillMode: 'both' as const,
    };
  return (
    <Animated.View
      testID="home.names.clip"
      style={[styles.clip, { left: -pad, top: -pad, width, height }, slide(width)]}
    >
      <Animated.View style={[styles.fill, slide(-width)]}>{children}</Animated.View>
      {anew && (
        <Animated.View
          testID="home.names.pen"
          style={[styles.pen, { top: 0.8 * pad, bottom: 0.8 * pad }, PEN_LIGHT]}
        />
      )}
    </Animated.View>
  );
}

const PEN_LIGHT = {
  animationName: {
    '0%': { opacity: 0 },
    '8%': { opacity: 1 },
    '85%': { opacity: 1 },
    '100%': { opacity: 0 },
  },
  animationDuration: WRITE_MS,
  animationFillMode: 'both',
} as const;

const Picture = ({ source, testID }: { source: ImageSource; testID?: string }) => (
  <Image testID={testID} source={source} contentFit="fill" cachePolicy="memory" style={styles.fill} />
);

const SHEEN = [
  { width: 0.12, opacity: 0.34 },
  { width: 0.24, opacity: 0.2 },
  { width: 0.38, opacity: 0.12 },
];
const SWEEP = {
  animationDuration: 9000,
  animationDelay: 2600,
  animationIterationCount: 'infinite',
  animationTimingFunction: cubicBezier(0.45, 0.05, 0.35, 1),
  animationFillMode: 'both',
} as const;

/** A strip of light that passes from left to right, and shows only on the letters. */
function Sheen({
  source,
  art,
  width: share,
  opacity,
}: {
  source: ImageSource;
  art: { width: number; height: number };
  width: number;
  opacity: number;
}) {
  const width = share * art.width;
  const pass = (from: number, to: number) => ({
    ...SWEEP,
    animationName: {
      '0%': { transform: [{ translateX: from }] },
      '30%': { transform: [{ translateX: to }] },
      '100%': { transform: [{ translateX: to }] },
    },
  });
  return (
    <Animated.View style={[styles.band, { width, opacity }, pass(-width, art.width)]}>
      <Animated.View style={[art, pass(width, -art.width)]}>
        <Picture source={source} />
      </Animated.View>
    </Animated.View>
  );
}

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
  animationTimingFunction: SWAYING,
} as const;
const RISE = {
  animationName: {
    '0%': { opacity: 0, transform: [{ scale: 0.62 }] },
    '33%': { opacity: 1, transform: [{ scale: 1.11 }] },
    '100%': { opacity: 1, transform: [{ scale: 1 }] },
  },
  animationDuration: 2600,
  animationTimingFunction: SLOWING,
  animationFillMode: 'both',
} as const;

const Halo = ({ w, h, live, rises }: { w: number; h: number; live: boolean; rises: boolean }) => (
  <Animated.View
    testID="home.names.halo"
    style={[styles.out, around(w, h, 1.5 * w, 1.35 * h), rises && RISE]}
  >
    <Animated.View style={[styles.fill, AT_REST, live && BREATH]}>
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

const Rays = ({ side, w, h }: { side: number; w: number; h: number }) => (
  <View style={[styles.out, styles.rays, around(w, h, side, side)]}>
    {TURNS.map((turn) => (
      <Animated.View key={turn.opacity} style={[styles.fill, turn]}>
        <Picture source={NAMES_RAYS} />
      </Animated.View>
    ))}
  </View>
);

/** A box of this size around the middle of the writing. */
const around = (w: number, h: number, width: number, height: number) => ({
  left: (w - width) / 2,
  top: (h - height) / 2,
  width,
  height,
});

const Motes = ({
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
    animationTimingFunction: drift ? SWAYING : SLOWING,
    animationFillMode: 'both' as const,
  };
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill },
  out: { position: 'absolute' },
  clip: { position: 'absolute', overflow: 'hidden' },
  rays: { opacity: 0.55 },
  band: { position: 'absolute', left: 0, top: 0, bottom: 0, overflow: 'hidden' },
  mote: { position: 'absolute', opacity: 0, backgroundColor: '#ffeccb' },
  pen: {
    position: 'absolute',
    left: -1.5,
    width: 3,
    borderRadius: 2,
    backgroundColor: '#fff3da',
    boxShadow: '0 0 10px 4px rgba(255, 206, 128, 0.7), 0 0 22px 6px rgba(255, 190, 100, 0.4)',
  },
});
