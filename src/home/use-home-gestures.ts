import { useCallback, useMemo } from 'react';
import type Animated from 'react-native-reanimated';
import { type SharedValue, useAnimatedRef, useDerivedValue, useSharedValue } from 'react-native-reanimated';
import { scheduleOnUI } from 'react-native-worklets';
import type { WorldScroll } from '@/core/home/deck-pull';
import { homeGesture } from '@/core/home/times-panel';
import { litMode } from '@/core/stage/turn';
import { useStageTurn } from '@/src/stage/use-carousel';
import type { StageModel } from '@/src/stage/use-stage';
import type { useHomeFrame } from './use-home-frame';
import { useHomeSheet } from './use-home-sheet';

/** The drags on the home: up and down for the deck, sideways for the stage. Neither works over the open day panel. */
export function useHomeGestures(
  model: StageModel,
  { width, deck }: ReturnType<typeof useHomeFrame>,
  isDayOpen: boolean,
) {
  const { kinds, pos } = model;
  const { world, scrolled } = useWorldScrolls(kinds, pos);
  const body = useAnimatedRef<Animated.ScrollView>();
  const sheet = useHomeSheet({ ...deck, enabled: !isDayOpen, body, world });
  const { pull, raised } = sheet;
  const canTurn = homeGesture(isDayOpen, raised) && kinds.length > 1;
  const turn = useStageTurn(model, { enabled: canTurn, width });
  const stageTurn = useMemo(() => ({ turn, on: canTurn, pull, scrolled }), [turn, canTurn, pull, scrolled]);
  return { sheet, body, stageTurn };
}

/** Collects how far the worlds' own lists are scrolled. `world` is the scroll of the world in front. */
function useWorldScrolls(kinds: readonly string[], pos: SharedValue<number>) {
  const scrolls = useSharedValue<Record<string, WorldScroll | null>>({});
  const scrolled = useCallback(
    (kind: string, state: WorldScroll | null) =>
      scheduleOnUI(() => {
        'worklet';
        scrolls.value = { ...scrolls.value, [kind]: state };
      }),
    [scrolls],
  );
  const world = useDerivedValue(
    () => scrolls.value[kinds[litMode(pos.value, kinds.length)]] ?? null,
    [kinds],
  );
  return { world, scrolled };
}
