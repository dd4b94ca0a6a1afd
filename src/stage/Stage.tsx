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
import { inert } from '@/src/platform/inert';
import { outOfSight } from '@/src/platform/out-of-sight';
import { useI18n } from '@/src/ui/i18n';
import { onPixel } from '@/src/ui/on-pixel';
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
    /** The open question on where the phone is. */
    travel?: TravelChip | null;
  };
type Props = WorldsProps & { sheetUp: boolean; timesOpen: boolean; focused: boolean };

/** The worlds, which rest while something lies over them. */
export const Stage = ({ sheetUp, timesOpen, focused, ...worlds }: Props) => (
  <StageActive value={focused && !sheetUp && !timesOpen}>
    <WorldsAside {...worlds} />
  </StageActive>
);

/** All side by side: first their grounds, and over them all their words. The deck's first move doesn't draw them anew. */
const WorldsAside = memo(function WorldsAside(props: WorldsProps) {
  const { model, chooseMasjid, travel = null, ...rest } = props;
  const { width, height, top, bottom, tablet, reducedMotion, ...doors } = rest;
  const { kinds, index: chosen, pos, pills, worlds } = model;
  const i18n = useI18n();
  const count = kinds.length;
  const curves = useMemo(() => Array.from({ length: count }, (_, at) => curvesOf(count, at)), [count]);

  const chips = homeChips({ travel, chooseMasjid, ...pills }, i18n);
  const compact = layoutOf(width, height).compact && width >= HALVES_WIDTH;
  const shared = { ...doors, model, chips };
  const around = useMemo(
    () => ({ width, height, top, bottom, tablet, compact, reducedMotion }),
    [width, height, top, bottom, tablet, compact, reducedMotion],
  );
  const layers = kinds.flatMap((kind, index) => {
    const world = worlds[kind];
    if (!world) return [];
    const { distance, ...look } = curves[index];
    const frame = { ...around, shift: { pos, ...distance } };
    const given: WorldProps = { ...shared, frame, onStage: index === chosen };
    return [{ kind, index, count, pos, world, distance, ...look, given }];
  });
  return (
    <View testID="home.stage" style={styles.stage}>
      <WorldProviders model={model} frame={around}>
        {layers.map(({ world: { Ground }, given, ...layer }) => (
          <GroundLayer key={`ground.${layer.kind}`} {...layer}>
            <PauseWhenHidden pos={pos} kinds={kinds} index={chosen} kind={layer.kind} isDeferred>
              <Ground {...given} />
            </PauseWhenHidden>
          </GroundLayer>
        ))}
        {layers.map(({ world: { Words, isAnimated = false }, given, ...layer }) => (
          <WordsLayer
            key={`words.${layer.kind}`}
            {...layer}
            width={width}
            lively={isAnimated}
            onStage={given.onStage}
          >
            <PauseWhenHidden pos={pos} kinds={kinds} index={chosen} kind={layer.kind} isDeferred>
              <Words {...given} />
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
  const drawn = useDrawn(pos, index, count);
  const style = useAnimatedStyle(() => ({
    display: drawn.value ? 'flex' : 'none',
    opacity: read(ground, pos.value),
    transform: [{ scale: read(swell, pos.value) }],
  }));
  return (
    <Animated.View testID={`home.ground.${kind}`} pointerEvents="none" style={[styles.layer, style]}>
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
  lively,
  onStage,
  children,
}: Layer & { width: number; lively: boolean; onStage: boolean }) {
  const drawn = useDrawn(pos, index, count);
  const style = useAnimatedStyle(() => ({
    display: drawn.value || !lively ? 'flex' : 'none',
    ...outOfSight(!drawn.value),
    opacity: read(words, pos.value),
    transform: [{ translateX: onPixel(read(distance, pos.value) * width) }],
  }));
  return (
    <Animated.View testID={`home.world.${kind}`} {...inert(!onStage)} style={[styles.layer, style]}>
      {children}
    </Animated.View>
  );
}

function read({ inputRange, outputRange }: TurnCurve, position: number) {
  'worklet';
  return interpolate(position, inputRange, outputRange, Extrapolation.CLAMP);
}

/** Whether a layer is near enough to be seen. */
function useDrawn(pos: SharedValue<number>, index: number, count: number) {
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
