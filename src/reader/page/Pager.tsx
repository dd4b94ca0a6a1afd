import { type ReactNode, useDeferredValue, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector, type GestureType } from 'react-native-gesture-handler';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { PAGE_COUNT } from '@/core/quran/units';
import type { PageZoom } from '@/core/reader/page-touch';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import { usePageTurn } from './use-page-turn';
import { usePageZoom } from './use-page-zoom';

type Props = {
  /** The first page that is shown, and how many are. */
  first: number;
  span: 1 | 2;
  width: number;
  height: number;
  /** How the page is drawn while it isn't zoomed. */
  rest: PageZoom;
  zoomed: boolean;
  /** A sheet lies over the pages: the finger that has opened it, by holding an ayah, turns none. */
  covered: boolean;
  reducedMotion: boolean;
  onTurn: (page: number) => void;
  onZoom: (zoomed: boolean) => void;
  /** A pinch ended with the page zoomed. */
  onPinched: () => void;
  /** Draws the pages that are open together, from `first` on. `pan` is the gesture that turns them. */
  children: (first: number, pan: GestureType) => ReactNode;
};

/** Draws the open pages and those beside them, where turning and zooming put them. */
export function Pager(props: Props) {
  const { first, span, width, height, rest, zoomed, covered, reducedMotion, children, ...told } = props;
  const { onTurn, onZoom, onPinched } = useStableCallbacks(told);
  /** Set by the zoom: a drag then moves the page instead of turning it. */
  const enlarged = useSharedValue(false);
  const common = { first, width, reducedMotion, enlarged };
  const { position, drag, stopTurning } = usePageTurn({ ...common, span, covered, onTurn });
  const { look, gestures } = usePageZoom({ ...common, height, rest, zoomed, stopTurning, onZoom, onPinched });
  const fingers = useMemo(() => Gesture.Simultaneous(drag, ...gestures), [drag, gestures]);

  const seen = useAnimatedStyle(() => {
    const { k, x, y } = look.value;
    return {
      transform: [
        { translateX: x + ((k - 1) * width) / 2 },
        { translateY: y + ((k - 1) * height) / 2 },
        { scale: k },
      ],
    };
  });
  // Prepares the next page after the turn, so that the animation stays smooth.
  const settled = useDeferredValue(first);
  const near = [...new Set([first, settled - span, settled, settled + span])].filter(
    (page) => page >= 1 && page <= PAGE_COUNT,
  );
  return (
    <GestureDetector gesture={fingers}>
      <View style={[styles.pager, { width, height }]}>
        <Animated.View testID="reader.page.fit" style={[styles.layer, seen]}>
          {near.map((page) => (
            <Leaf key={`${span}.${page}`} {...{ page, span, width, zoomed, position, look }}>
              {children(page, drag)}
            </Leaf>
          ))}
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

type LeafProps = Pick<Props, 'span' | 'width' | 'zoomed'> & {
  page: number;
  position: SharedValue<number>;
  look: SharedValue<PageZoom>;
  children: ReactNode;
};

/** Places the pages beside the shown ones outside the window, even if all are drawn smaller. */
function Leaf({ page, span, width, zoomed, position, look, children }: LeafProps) {
  const place = useAnimatedStyle(() => ({
    transform: [{ translateX: ((position.value - page) / span) * (width / Math.min(1, look.value.k)) }],
  }));
  return <Animated.View style={[styles.layer, !zoomed && MOVES, place]}>{children}</Animated.View>;
}

/** Lets the browser move the pages without drawing them again. Zoomed pages have to be drawn again to be sharp. */
const MOVES = { willChange: 'transform' } as object;

const styles = StyleSheet.create({
  pager: { overflow: 'hidden' },
  layer: { ...StyleSheet.absoluteFill },
});
