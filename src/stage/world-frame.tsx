import {
  createContext,
  type ReactElement,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
} from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { GestureType } from 'react-native-gesture-handler';
import type { SharedValue } from 'react-native-reanimated';
import type { WorldScroll } from '@/core/home/deck-pull';
import type { TurnCurve } from '@/core/stage/turn';
import { UnderPans } from '@/src/platform/under-pans';

/** What the stage gives each of its worlds to stand in. */
export type WorldFrame = {
  width: number;
  height: number;
  /** Covered by the home's bars. */
  top: number;
  bottom: number;
  tablet: boolean;
  /** A low stage, as on a phone that lies on its side. */
  compact: boolean;
  /** Nothing moves by itself. */
  reducedMotion: boolean;
  shift: Shift;
};

/** The carousel's position, and how far the world stands aside at each, in stage widths. */
export type Shift = TurnCurve & { pos: SharedValue<number> };

type StageTurnValue = {
  turn: GestureType;
  /** Whether the stage can be turned at present. */
  on: boolean;
  /** Pulls up the deck. */
  pull: GestureType;
  /** A world tells how far its own list is scrolled; null when it has gone. */
  scrolled: (key: string, state: WorldScroll | null) => void;
};

/** Whether the home is in front and nothing of its own lies over the stage: only then do worlds move by themselves. */
export const StageActive = createContext(true);
/** Given by the home around its stage. */
export const StageTurn = createContext<StageTurnValue | null>(null);

/** A world's own list: it leaves sideways drags to the stage, and at its end upward ones to the deck. */
export function UnderStageTurn({ children }: { children: ReactElement }) {
  const stage = useContext(StageTurn);
  if (!stage) return children;
  return (
    <UnderPans pans={stage.on ? [stage.turn, stage.pull] : [stage.pull]} gives="end">
      {children}
    </UnderPans>
  );
}

/** For the list of a world: tells the home how far it is scrolled, from `offset` on, and `tell` how much lies below. */
export function useWorldScroll(key: string, offset: number, notify?: (below: number) => void) {
  const scrolled = useContext(StageTurn)?.scrolled;
  const seen = useRef({ offset, view: 0, content: 0 });
  const told = useRef(notify);
  told.current = notify;
  useLayoutEffect(() => {
    if (seen.current.view === 0) seen.current.offset = offset;
  }, [offset]);
  useEffect(() => () => scrolled?.(key, null), [key, scrolled]);
  return useMemo(() => {
    const note = (change: Partial<typeof seen.current>) => {
      const { offset, view, content } = Object.assign(seen.current, change);
      if (view <= 0 || content <= 0) return;
      const max = Math.max(0, content - view);
      scrolled?.(key, { offset, max });
      told.current?.(max - offset);
    };
    return {
      scrollEventThrottle: 16,
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
        note({
          offset: nativeEvent.contentOffset.y,
          view: nativeEvent.layoutMeasurement.height,
          content: nativeEvent.contentSize.height,
        }),
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => note({ view: nativeEvent.layout.height }),
      onContentSizeChange: (_: number, content: number) => note({ content }),
    };
  }, [key, scrolled]);
}
