import type { ImageSource } from 'expo-image';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { cubicBezier, interpolate, useAnimatedStyle } from 'react-native-reanimated';
import { NAMES_PAD } from '@/core/stage/names';
import { NAMES_PICTURES } from '@/src/assets/names/pictures';
import { Tap } from '@/src/ui/Tap';
import type { Shift } from '../world-frame';
import { Halo, Motes, Picture, Rays } from './light';
import { BURST, DRIFTING } from './motes';

type Props = {
  /** The Name's number, from 1. */
  number: number;
  label: string;
  hint: string;
  /** The size of the writing. Its light reaches beyond. */
  w: number;
  h: number;
  isAnimated: boolean;
  shift: Shift;
  /** How often the user has had the Name written again. */
  writeCount: number;
  onWrite: () => void;
};

/**
 * A Name in gold. While it is animated, rays turn behind it, a halo breathes, motes rise and a sheen passes through
 * its letters. The browser or the phone runs these animations by itself: no script runs for them.
 */
export function NameArt({ number, label, hint, w, h, isAnimated, shift, writeCount, onWrite }: Props) {
  const [gold, glow, mask] = NAMES_PICTURES[number - 1];
  const pad = Math.max(w, h) * NAMES_PAD;
  const art = { width: w + 2 * pad, height: h + 2 * pad };
  const halo = (
    <Halo key={`halo.${writeCount}`} w={w} h={h} isAnimated={isAnimated} flares={writeCount > 0} />
  );
  return (
    <Tap
      testID="home.names.picture"
      role="img"
      aria-label={label}
      accessibilityHint={isAnimated ? hint : undefined}
      disabled={!isAnimated}
      onPress={onWrite}
      style={{ width: w, height: h }}
    >
      <View aria-hidden pointerEvents="none" style={styles.fill}>
        {isAnimated && (
          <HiddenWhileTurning shift={shift}>
            <Rays side={1.9 * Math.max(w, h)} w={w} h={h} />
          </HiddenWhileTurning>
        )}
        {isAnimated ? <HiddenWhileTurning shift={shift}>{halo}</HiddenWhileTurning> : halo}
        {isAnimated && (
          <HiddenWhileTurning shift={shift}>
            <Motes motes={DRIFTING} w={w} h={h} drift />
          </HiddenWhileTurning>
        )}
        {writeCount > 0 && <Motes key={`burst.${writeCount}`} motes={BURST} w={w} h={h} />}
        <WritingReveal key={`art.${writeCount}`} pad={pad} {...art} isWriting={writeCount > 0}>
          <Picture source={glow} />
          <Picture source={gold} testID="home.names.gold" />
          {isAnimated && (
            <HiddenWhileTurning shift={shift}>
              {SHEEN.map((share) => (
                <Sheen key={share} source={mask} art={art} share={share} />
              ))}
            </HiddenWhileTurning>
          )}
        </WritingReveal>
      </View>
    </Tap>
  );
}

/** The light is gone after this share of a turn. */
const HIDDEN_FROM = 0.08;

/** Fades out its children as their world turns away: so many animated layers would make the turn stutter. */
function HiddenWhileTurning({ shift, children }: { shift: Shift; children: ReactNode }) {
  const { pos, inputRange, outputRange } = shift;
  const style = useAnimatedStyle(() => {
    const away = Math.abs(interpolate(pos.value, inputRange, outputRange, 'clamp'));
    const light = Math.max(0, 1 - away / HIDDEN_FROM);
    return { opacity: light, display: light > 0 ? 'flex' : 'none' };
  });
  return <Animated.View style={[styles.fill, style]}>{children}</Animated.View>;
}

/** Counts how often the Name has been written again. Starts at 0 again with another Name, or when it isn't animated. */
export function useWriting(isAnimated: boolean, number: number) {
  const key = isAnimated ? number : 0;
  const [writing, setWriting] = useState({ key, writeCount: 0 });
  if (writing.key !== key) setWriting({ key, writeCount: 0 });
  const write = () => setWriting(({ writeCount }) => ({ key, writeCount: writeCount + 1 }));
  return [writing.key === key ? writing.writeCount : 0, write] as const;
}

const WRITE_MS = 2100;
/** When the words under the Name come back, after the pen has begun to write. */
export const WORDS_DELAY_MS = 1500;
export const WORDS_MS = 900;

const PEN = cubicBezier(0.55, 0.1, 0.3, 1);

/** Uncovers the writing from right to left, behind a moving pen: the window slides in while its content stays in place. */
function WritingReveal({
  pad,
  width,
  height,
  isWriting,
  children,
}: {
  pad: number;
  width: number;
  height: number;
  isWriting: boolean;
  children: ReactNode;
}) {
  const slide = (from: number) =>
    isWriting && {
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
      {isWriting && (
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

/** The widths of the sheen's strips, which lie over one another, as shares of the writing's. So many have no visible edge. */
const SHEEN = [0.04, 0.09, 0.14, 0.19, 0.24, 0.3, 0.36, 0.44];
const SHEEN_OPACITY = 0.075;
const SWEEP = {
  animationDuration: 9000,
  animationDelay: 2600,
  animationIterationCount: 'infinite',
  animationTimingFunction: cubicBezier(0.45, 0.05, 0.35, 1),
  animationFillMode: 'both',
} as const;

/** A strip of light that passes from left to right, visible on the letters only. */
function Sheen({
  source,
  art,
  share,
}: {
  source: ImageSource;
  art: { width: number; height: number };
  share: number;
}) {
  const width = share * art.width;
  const aside = (Math.max(...SHEEN) * art.width - width) / 2;
  const pass = (from: number, to: number) => ({
    ...SWEEP,
    animationName: {
      '0%': { transform: [{ translateX: from }] },
      '30%': { transform: [{ translateX: to }] },
      '100%': { transform: [{ translateX: to }] },
    },
  });
  return (
    <Animated.View style={[styles.band, { width }, pass(-width - aside, art.width + aside)]}>
      <Animated.View style={[art, pass(width + aside, -art.width - aside)]}>
        <Picture source={source} />
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill },
  clip: { position: 'absolute', overflow: 'hidden' },
  band: { position: 'absolute', left: 0, top: 0, bottom: 0, overflow: 'hidden', opacity: SHEEN_OPACITY },
  pen: {
    position: 'absolute',
    left: -1.5,
    width: 3,
    borderRadius: 2,
    backgroundColor: '#fff3da',
    boxShadow: '0 0 10px 4px rgba(255, 206, 128, 0.7), 0 0 22px 6px rgba(255, 190, 100, 0.4)',
  },
});
