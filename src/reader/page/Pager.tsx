import { type ReactNode, useDeferredValue, useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector, type GestureType } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { Point } from '@/core/geometry';
import { PAGE_COUNT } from '@/core/quran/units';
import {
  DOUBLE_TAP_MS,
  DOUBLE_TAP_ZOOM,
  isPageDrag,
  isZoomed,
  keepPageCovered,
  NOT_ZOOMED,
  type PageZoom,
  pageDragOffset,
  turnAfterDrag,
  zoomedBy,
} from '@/core/reader/page-touch';
import { useDrag } from '@/src/ui/use-drag';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';

type Props = {
  /** The first page that is shown, and how many are. */
  first: number;
  span: 1 | 2;
  width: number;
  height: number;
  /** How the page is drawn while it isn't zoomed. */
  rest: PageZoom;
  zoomed: boolean;
  reducedMotion: boolean;
  onTurn: (page: number) => void;
  onZoom: (zoomed: boolean) => void;
  /** A pinch ended with the page zoomed. */
  onPinched: () => void;
  /** Draws the pages that are open together, from `first` on. `pan` is the gesture that turns them. */
  children: (first: number, pan: GestureType) => ReactNode;
};

const TURN_MS = 280;
const FIT_MS = 300;
const ZOOM_MS = 250;
/** How far the finger may slip during a double tap, in px. */
const TAP_DISTANCE = 24;
const OUT = Easing.out(Easing.quad);

/** Turns pages by a drag, and zooms them by a pinch or a double tap. */
export function Pager({ first, span, width, height, rest, zoomed, reducedMotion, children, ...told }: Props) {
  const { onTurn, onZoom, onPinched } = useStableCallbacks(told);
  const position = useSharedValue(first);
  const turning = useSharedValue(false);
  const k = useSharedValue(rest.k);
  const x = useSharedValue(rest.x);
  const y = useSharedValue(rest.y);
  const enlarged = useSharedValue(false);
  const pinch = useSharedValue<{ apart: number; middle: Point; look: PageZoom } | null>(null);
  /** After a pinch, the finger that stays on the screen doesn't turn pages. */
  const pinched = useSharedValue(false);
  const from = useSharedValue<Point | null>(null);

  const { look, see } = useMemo(
    () => ({
      look: (): PageZoom => {
        'worklet';
        return { k: k.value, x: x.value, y: y.value };
      },
      see: (next: PageZoom, ms = 0) => {
        'worklet';
        const to = (value: number) =>
          ms && !reducedMotion ? withTiming(value, { duration: ms, easing: OUT }) : value;
        k.value = to(next.k);
        x.value = to(next.x);
        y.value = to(next.y);
        if (isZoomed(next.k) === enlarged.value) return;
        enlarged.value = !enlarged.value;
        scheduleOnRN(onZoom, enlarged.value);
      },
    }),
    [k, x, y, enlarged, reducedMotion, onZoom],
  );

  useLayoutEffect(() => {
    cancelAnimation(position);
    position.value = first;
    turning.value = false;
    if (enlarged.value) see(NOT_ZOOMED);
  }, [first, position, turning, enlarged, see]);

  const placed = useRef(false);
  useEffect(() => {
    if (zoomed) return;
    see(rest, placed.current ? FIT_MS : 0);
    placed.current = true;
  }, [rest, zoomed, see]);

  const drag = useDrag(
    {
      testID: 'reader.pages',
      owns: (travel) => {
        'worklet';
        if (pinch.value || turning.value) return null; // it may go on once that is over
        if (pinched.value && !enlarged.value) return false;
        return isPageDrag(travel, enlarged.value);
      },
      onDown: () => {
        'worklet';
        pinched.value = false;
      },
      onTake: () => {
        'worklet';
        from.value = null;
      },
      onMove: (travel) => {
        'worklet';
        if (pinch.value) {
          from.value = null;
        } else if (enlarged.value) {
          from.value ??= { x: x.value - travel.x, y: y.value - travel.y };
          const at = { x: from.value.x + travel.x, y: from.value.y + travel.y };
          see(keepPageCovered({ k: k.value, ...at }, { width, height }));
        } else if (!pinched.value) {
          const by = pageDragOffset(travel.x, first === 1, first + span > PAGE_COUNT);
          position.value = first + (by / width) * span;
          from.value = travel;
        }
      },
      onRelease: (speed, finished) => {
        'worklet';
        if (enlarged.value || pinched.value) return;
        const turn = finished ? turnAfterDrag(from.value?.x ?? 0, speed.x, width) : 0;
        const to = first + turn * span;
        const turns = turn !== 0 && to >= 1 && to <= PAGE_COUNT;
        turning.value = turns;
        position.value = withTiming(
          turns ? to : first,
          { duration: reducedMotion ? 0 : TURN_MS, easing: OUT },
          (arrived) => {
            'worklet';
            if (arrived && turns) scheduleOnRN(onTurn, to);
          },
        );
      },
    },
    [first, span, width, height, reducedMotion, see, onTurn],
  );

  const fingers = useMemo(() => {
    const release = () => {
      'worklet';
      if (!pinch.value) return;
      pinch.value = null;
      if (enlarged.value) scheduleOnRN(onPinched);
      else see(rest, ZOOM_MS);
    };
    const pinching = Gesture.Manual()
      .onTouchesDown(({ allTouches: [one, two], numberOfTouches }, manager) => {
        'worklet';
        if (numberOfTouches !== 2 || turning.value) return;
        pinch.value = { apart: apartOf(one, two), middle: middleOf(one, two), look: look() };
        pinched.value = true;
        position.value = first;
        manager.activate();
      })
      .onTouchesMove(({ allTouches: [one, two] }) => {
        'worklet';
        if (!pinch.value || !two) return;
        const { apart, middle, look: began } = pinch.value;
        const scale = (began.k * apartOf(one, two)) / apart;
        see(zoomedBy(began, scale, middle, middleOf(one, two), { width, height }));
      })
      .onTouchesUp(({ numberOfTouches }, manager) => {
        'worklet';
        release();
        if (numberOfTouches === 0) manager.end();
      })
      .onTouchesCancelled((_, manager) => {
        'worklet';
        release();
        manager.fail();
      });
    const doubleTap = Gesture.Tap()
      .numberOfTaps(2)
      .maxDelay(DOUBLE_TAP_MS)
      .maxDistance(TAP_DISTANCE) // or two quick swipes would count as taps
      .onEnd((at, finished) => {
        'worklet';
        if (!finished) return;
        const zooms = !enlarged.value;
        see(zooms ? zoomedBy(look(), DOUBLE_TAP_ZOOM, at, at, { width, height }) : rest, ZOOM_MS);
      });
    return Gesture.Simultaneous(drag, pinching, doubleTap);
  }, [drag, first, width, height, rest, look, see, onPinched, pinch, pinched, position, turning, enlarged]);

  const seen = useAnimatedStyle(() => ({
    transform: [
      { translateX: x.value + ((k.value - 1) * width) / 2 },
      { translateY: y.value + ((k.value - 1) * height) / 2 },
      { scale: k.value },
    ],
  }));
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
            <Leaf key={`${span}.${page}`} {...{ page, span, width, zoomed, position, k }}>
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
  k: SharedValue<number>;
  children: ReactNode;
};

/** Places the pages beside the shown ones outside the window, even if all are drawn smaller. */
function Leaf({ page, span, width, zoomed, position, k, children }: LeafProps) {
  const place = useAnimatedStyle(() => ({
    transform: [{ translateX: ((position.value - page) / span) * (width / Math.min(1, k.value)) }],
  }));
  return <Animated.View style={[styles.layer, !zoomed && MOVES, place]}>{children}</Animated.View>;
}

/** Lets the browser move the pages without drawing them again. Zoomed pages have to be drawn again to be sharp. */
const MOVES = { willChange: 'transform' } as object;

function apartOf(one: Point, two: Point): number {
  'worklet';
  return Math.hypot(one.x - two.x, one.y - two.y) || 1;
}

function middleOf(one: Point, two: Point): Point {
  'worklet';
  return { x: (one.x + two.x) / 2, y: (one.y + two.y) / 2 };
}

const styles = StyleSheet.create({
  pager: { overflow: 'hidden' },
  layer: { ...StyleSheet.absoluteFill },
});
