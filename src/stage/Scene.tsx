import { Image, type ImageSource } from 'expo-image';
import { useFocusEffect } from 'expo-router';
import { useCallback, useContext, useMemo, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { cubicBezier } from 'react-native-reanimated';
import { civilDateAt, toLocalDate } from '@/core/prayer/civil-date';
import { type Cut, cutFor, cutFrame, redrawsOnReturn, sizeDiffers } from '@/core/stage/place-frame';
import { keyframeNow, PLACES, placeForDay } from '@/core/stage/scenes';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useNow } from '@/src/ui/clock';
import { useReducedMotion } from '@/src/ui/display';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { color } from '@/src/ui/theme';
import { PLACE_IMAGES, UPRIGHT_IMAGES } from './place-images';
import { StageActive } from './world-frame';

type Props = {
  /** For screens with text: darker, and without motion. */
  dim?: boolean;
  /** For the home's hero. */
  stage?: boolean;
  night?: boolean;
};

/** The background picture of a screen: today's place, in the light of the current prayer time. */
export function Scene({ dim = false, stage = false, night = false }: Props) {
  const image = useSceneImage();
  const reducedMotion = useReducedMotion();
  const awake = useContext(StageActive);
  const { box, measure } = useSceneSize();
  const redraws = useRedraws();
  const anchor = stage ? STAGE_ANCHOR_X : undefined;
  const cut = cutFor(box, anchor);
  // After the phone was rotated, the old cut stays until the new one is displayed.
  const [seen, setSeen] = useState(cut);
  return (
    <View testID="scene" aria-hidden pointerEvents="none" style={styles.scene} onLayout={measure}>
      <Animated.View
        key={redraws}
        testID="scene.place"
        style={[
          styles.layer,
          styles.place,
          DRIFT,
          { animationPlayState: reducedMotion || dim || !awake ? 'paused' : 'running' },
        ]}
      >
        {image &&
          [...new Set([seen, cut])].map((each) => (
            <Image
              key={each}
              testID="scene.picture"
              source={image[each]}
              contentFit="cover"
              cachePolicy="memory"
              transition={reducedMotion || redraws > 0 || each !== seen ? 0 : CROSSFADE_MS}
              style={[styles.picture, cutFrame(each, box, anchor)]}
              onDisplay={() => each === cut && setSeen(cut)}
            />
          ))}
        {(night || stage) && (
          <Animated.View
            testID={night ? 'scene.night' : undefined}
            style={[
              styles.layer,
              styles.veil,
              { opacity: night ? NIGHT_VEIL : 0 },
              !reducedMotion && VEIL_FADE,
            ]}
          />
        )}
        <Gradient
          testID="scene.scrim"
          spec={SCRIMS[stage ? 'stage' : dim ? 'dim' : 'plain']}
          style={styles.layer}
        />
      </Animated.View>
    </View>
  );
}

/** The day's picture in the light of the hour, in both cuts. */
export function useSceneImage(): Record<Cut, ImageSource> | undefined {
  const scene = settings.use(({ ambient }) => ambient.scene);
  const today = useNow(civilDateAt);
  const place = useMemo(() => placeForDay(PLACES, toLocalDate(today), scene), [today, scene]);
  const keyframe = useView(keyframeNow);
  return place && { wide: PLACE_IMAGES[place.id][keyframe], upright: UPRIGHT_IMAGES[place.id][keyframe] };
}

/** The subject of the pictures stands right of their middle, and the hero's words in the middle of the stage. */
const STAGE_ANCHOR_X = 0.62;
const NIGHT_VEIL = 0.5;
const CROSSFADE_MS = 2500;

/**
 * Moves the picture slowly aside and back, ten minutes each way. Its shade moves along, so that all of it is one layer,
 * which the stage can fade and scale cheaply while it turns.
 */
const DRIFT = {
  animationName: {
    from: { transform: [{ translateX: '0%' }, { scale: 1 }] },
    to: { transform: [{ translateX: '-1.5%' }, { scale: 1.03 }] },
  },
  animationDuration: '600s',
  animationTimingFunction: cubicBezier(0.37, 0, 0.63, 1),
  animationIterationCount: 'infinite',
  animationDirection: 'alternate',
} as const;

const VEIL_FADE = {
  transitionProperty: 'opacity',
  transitionDuration: 1200,
  transitionTimingFunction: cubicBezier(0.45, 0, 0.55, 1),
} as const;

const scrim = (...stops: [at: number, opacity: number, tint?: string][]): GradientSpec => ({
  linear: 'bottom',
  stops: stops.map(([at, opacity, tint = '#040e16']) => [at, tint, opacity]),
});

const SCRIMS = {
  plain: scrim([0, 0.55], [0.24, 0.05], [0.6, 0.15], [1, 0.85]),
  /** Begins in the colour of the title bar, so that no edge is seen below it. */
  dim: scrim([0, 1, color.night], [0.24, 0.74], [0.6, 0.74], [1, 0.9]),
  stage: scrim([0, 0.66], [0.24, 0.12], [0.5, 0.16], [0.78, 0.74], [1, 0.94]),
};

/** The scene's size once it is measured, until then the window's. */
function useSceneSize() {
  const window = useWindowDimensions();
  const [measured, setMeasured] = useState<{ width: number; height: number } | null>(null);
  const measure = useCallback(({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    if (layout.width > 0 && layout.height > 0) {
      setMeasured((known) => (known && !sizeDiffers(known, layout) ? known : layout));
    }
  }, []);
  return { box: measured ?? window, measure };
}

/** Counts how often the window was rotated behind another screen. The picture must then be laid out again. */
function useRedraws() {
  const [redraws, setRedraws] = useState(0);
  const { width, height } = useWindowDimensions();
  const size = useRef({ width, height });
  const left = useRef<{ width: number; height: number } | null>(null);
  size.current = { width, height };
  useFocusEffect(
    useCallback(() => {
      if (redrawsOnReturn(left.current, size.current)) setRedraws((count) => count + 1);
      return () => {
        left.current = size.current;
      };
    }, []),
  );
  return redraws;
}

const styles = StyleSheet.create({
  scene: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  place: { overflow: 'hidden', backgroundColor: color.night },
  layer: { ...StyleSheet.absoluteFill },
  picture: { position: 'absolute' },
  veil: { backgroundColor: '#000' },
});
