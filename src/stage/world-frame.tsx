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
import { PanAwareScroll } from '@/src/platform/pan-aware-scroll';

/** The room that the stage gives each of its worlds. */
export type WorldFrame = {
  width: number;
  height: number;
  /** How much the home's bars cover. */
  top: number;
  bottom: number;
  tablet: boolean;
  /** Whether the stage is low, as on a phone that lies on its side. */
  compact: boolean;
  reducedMotion: boolean;
  shift: Shift;
};

/** The carousel's position, and how far the world is moved aside at each, in stage widths. */
export type Shift = TurnCurve & { pos: SharedValue<number> };

type StageTurnValue = {
  turn: GestureType;
  /** Whether the stage can be turned at present. */
  on: boolean;
  /** The gesture that pulls up the deck. */
  pull: GestureType;
  /** Reports how far a world's own list is scrolled. Null when the list unmounts. */
  scrolled: (key: string, state: WorldScroll | null) => void;
};

/** Whether the home is in front and nothing covers the stage. Worlds are animated only then. */
export const StageActive = createContext(true);
/** The home's gestures, for the worlds that have a list of their own. */
export const StageTurn = createContext<StageTurnValue | null>(null);

/** Wraps a world's own list. It leaves sideways drags to the stage, and upward drags at its end to the deck. */
export function UnderStageTurn({ children }: { children: ReactElement }) {
  const stage = useContext(StageTurn);
  if (!stage) return children;
  return (
    <PanAwareScroll pans={stage.on ? [stage.turn, stage.pull] : [stage.pull]} dragsPastEnd="end">
      {children}
    </PanAwareScroll>
  );
}

/**
 * Props for a world's own list. They report to the home how far it is scrolled, from `offset` on, and to `notify` how
 * much lies below.
 */
export function useWorldScroll(key: string, offset: number, notify?: (below: number) => void) {
  const scrolled = useContext(StageTurn)?.scrolled;
  const metrics = useRef({ offset, view: 0, content: 0 });
  const latestNotify = useRef(notify);
  latestNotify.current = notify;
  useLayoutEffect(() => {
    if (metrics.current.view === 0) metrics.current.offset = offset;
  }, [offset]);
  useEffect(() => () => scrolled?.(key, null), [key, scrolled]);
  return useMemo(() => {
    const update = (change: Partial<typeof metrics.current>) => {
      const { offset, view, content } = Object.assign(metrics.current, change);
      if (view <= 0 || content <= 0) return;
      const max = Math.max(0, content - view);
      scrolled?.(key, { offset, max });
      latestNotify.current?.(max - offset);
    };
    return {
      scrollEventThrottle: 16,
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
        update({
          offset: nativeEvent.contentOffset.y,
          view: nativeEvent.layoutMeasurement.height,
          content: nativeEvent.contentSize.height,
        }),
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => update({ view: nativeEvent.layout.height }),
      onContentSizeChange: (_: number, content: number) => update({ content }),
    };
  }, [key, scrolled]);
}
