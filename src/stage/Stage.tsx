import { memo, type ReactNode, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
} from 'react-native-reanimated';
import { homeChips, type TravelChip } from '@/core/home/chips';
import { layoutOf } from '@/core/shell/layout';
import {
  DISTANCE,
  GROUND_OPACITY,
  GROUND_SCALE,
  stageAway,
  stageDraws,
  type TurnCurve,
  turnCurve,
  WORDS_OPACITY,
} from '@/core/stage/turn';
import { hiddenStyle } from '@/src/platform/hidden-style';
import { inertProps } from '@/src/platform/inert';
import { useI18n } from '@/src/ui/i18n';
import { roundToPixel } from '@/src/ui/round-to-pixel';
import type { StageModel } from './use-stage';
import { PauseWhenHidden, WorldProviders } from './WorldProviders';
import { StageActive, type WorldFrame } from './world-frame';
import type { SharedWorldProps, WorldProps } from './worlds';

/** From this width on a low stage has room for two columns of words. */
const HALVES_WIDTH = 560;

type WorldsProps = SharedWorldProps &
  Pick<WorldFrame, 'width' | 'height' | 'top' | 'bottom' | 'tablet' | 'reducedMotion'> & {
    model: StageModel;
    /** Whether to ask for a masjid. */
    chooseMasjid: boolean;
    /** The question that a journey raises, if there is one. */
    travel?: TravelChip | null;
  };
type Props = WorldsProps & { sheetUp: boolean; timesOpen: boolean; focused: boolean };

/** The worlds of the home. Their animations pause while something covers them. */
export const Stage = ({ sheetUp, timesOpen, focused, ...worlds }: Props) => (
  <StageActive value={focused && !sheetUp && !timesOpen}>
    <WorldLayers {...worlds} />
  </StageActive>
);

/**
 * All worlds in layers: first their backgrounds, and over them their words. Memoised, so that raising the deck doesn't
 * re-render them.
 */
const WorldLayers = memo(function WorldLayers(props: WorldsProps) {
  const { model, chooseMasjid, travel = null, ...rest } = props;
  const { width, height, top, bottom, tablet, reducedMotion, ...sharedProps } = rest;
  const { kinds, index: chosen, pos, pills, worlds } = model;
  const i18n = useI18n();
  const count = kinds.length;
  const curves = useMemo(() => Array.from({ length: count }, (_, at) => curvesOf(count, at)), [count]);

  const chips = homeChips({ travel, chooseMasjid, ...pills }, i18n);
  const compact = layoutOf(width, height).compact && width >= HALVES_WIDTH;
  const shared = { ...sharedProps, model, chips };
  const sharedFrame = useMemo(
    () => ({ width, height, top, bottom, tablet, compact, reducedMotion }),
    [width, height, top, bottom, tablet, compact, reducedMotion],
  );
  const layers = kinds.flatMap((kind, index) => {
    const world = worlds[kind];
    if (!world) return [];
    const { distance, ...look } = curves[index];
    const frame = { ...sharedFrame, shift: { pos, ...distance } };
    const worldProps: WorldProps = { ...shared, frame, onStage: index === chosen };
    return [{ kind, index, count, pos, world, distance, ...look, worldProps }];
  });
  return (
    <View testID="home.stage" style={styles.stage}>
      <WorldProviders model={model} frame={sharedFrame}>
        {layers.map(({ world: { Ground }, worldProps, ...layer }) => (
          <GroundLayer key={`ground.${layer.kind}`} {...layer}>
            <PauseWhenHidden pos={pos} kinds={kinds} index={chosen} kind={layer.kind} isDeferred>
              <Ground {...worldProps} />
            </PauseWhenHidden>
          </GroundLayer>
        ))}
        {layers.map(({ world: { Words, isAnimated = false }, worldProps, ...layer }) => (
          <WordsLayer
            key={`words.${layer.kind}`}
            {...layer}
            width={width}
            isAnimated={isAnimated}
            onStage={worldProps.onStage}
          >
            <PauseWhenHidden pos={pos} kinds={kinds} index={chosen} kind={layer.kind} isDeferred>
              <Words {...worldProps} />
            </PauseWhenHidden>
          </WordsLayer>
        ))}
      </WorldProviders>
    </View>
  );
});

const curvesOf = (count: number, index: number) => ({
  distance: turnCurve(count, index, DISTANCE),
  words: turnCurve(count, index, WORDS_OPACITY),
  ground: turnCurve(count, index, GROUND_OPACITY),
  swell: turnCurve(count, index, GROUND_SCALE),
});

type Layer = Omit<ReturnType<typeof curvesOf>, 'distance'> & {
  kind: string;
  index: number;
  count: number;
  pos: SharedValue<number>;
  distance: TurnCurve;
  children: ReactNode;
};

function GroundLayer({ kind, index, count, pos, ground, swell, children }: Layer) {
  const drawn = useIsDrawn(pos, index, count);
  const style = useAnimatedStyle(() => ({
    display: drawn.value ? 'flex' : 'none',
    opacity: valueAt(ground, pos.value),
    transform: [{ scale: valueAt(swell, pos.value) }],
  }));
  return (
    <Animated.View
      testID={`home.ground.${kind}`}
      aria-hidden
      pointerEvents="none"
      style={[styles.layer, style]}
    >
      {children}
    </Animated.View>
  );
}

function WordsLayer({
  kind,
  index,
  count,
  pos,
  words,
  distance,
  width,
  isAnimated,
  onStage,
  children,
}: Layer & { width: number; isAnimated: boolean; onStage: boolean }) {
  const drawn = useIsDrawn(pos, index, count);
  const style = useAnimatedStyle(() => ({
    display: drawn.value || !isAnimated ? 'flex' : 'none',
    ...hiddenStyle(!drawn.value),
    opacity: valueAt(words, pos.value),
    transform: [{ translateX: roundToPixel(valueAt(distance, pos.value) * width) }],
  }));
  return (
    <Animated.View testID={`home.world.${kind}`} {...inertProps(!onStage)} style={[styles.layer, style]}>
      {children}
    </Animated.View>
  );
}

function valueAt({ inputRange, outputRange }: TurnCurve, position: number) {
  'worklet';
  return interpolate(position, inputRange, outputRange, Extrapolation.CLAMP);
}

/** Whether a layer is near enough to be seen. */
function useIsDrawn(pos: SharedValue<number>, index: number, count: number) {
  const drawn = useSharedValue(true);
  useAnimatedReaction(
    () => stageAway(pos.value, index, count),
    (away, before) => {
      drawn.value = stageDraws(before !== null && drawn.value, away);
    },
    [index, count],
  );
  return drawn;
}

const styles = StyleSheet.create({
  stage: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: '#000' },
  layer: { ...StyleSheet.absoluteFill, willChange: 'transform, opacity' } as object,
});
