import { useCallback, useEffect, useMemo, useRef } from 'react';
import { Gesture, type GestureType } from 'react-native-gesture-handler';
import { Easing, type SharedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { Point } from '@/core/geometry';
import {
  DOUBLE_TAP_MS,
  DOUBLE_TAP_ZOOM,
  isPageDrag,
  isZoomed,
  type PageZoom,
  zoomedBy,
} from '@/core/reader/page-touch';
import { useDrag } from '@/src/ui/use-drag';
import { useLayoutOnChange } from '@/src/ui/use-on-change';

type Input = {
  /** The first page that is shown. Another one ends the zoom, and so does a window of another size. */
  first: number;
  width: number;
  height: number;
  /** How the page is drawn while it isn't zoomed. */
  rest: PageZoom;
  /** What `onZoom` was last called with. */
  zoomed: boolean;
  reducedMotion: boolean;
  /** Whether the page is drawn enlarged, or on its way there. Only changed here. */
  enlarged: SharedValue<boolean>;
  /** Called when two fingers touch. If it returns false, they don't pinch. */
  stopTurning: () => boolean;
  onZoom: (zoomed: boolean) => void;
  /** A pinch ended with the page zoomed. */
  onPinched: () => void;
};

type Zoom = {
  /** How the page is drawn now. */
  look: SharedValue<PageZoom>;
  gestures: readonly GestureType[];
};

const FIT_MS = 300;
const ZOOM_MS = 250;
const SLOWING = Easing.out(Easing.quad);
/** How far the finger may slip during a double tap, in px. */
const TAP_DISTANCE = 24;

/** Enlarges the page by a pinch or a double tap, and then moves it by a drag. Never turns pages. */
export function usePageZoom(input: Input): Zoom {
  const { first, width, height, rest, zoomed, reducedMotion, enlarged, stopTurning, onZoom, onPinched } =
    input;
  const look = useSharedValue(rest);
  /** The page and the two fingers at the start of the pinch. */
  const pinch = useSharedValue<{ look: PageZoom; middle: Point; apart: number } | null>(null);
  /** The page and the finger's travel when it began to move the page. */
  const hold = useSharedValue<{ look: PageZoom; travel: Point } | null>(null);

  const show = useCallback(
    (next: PageZoom, ms = 0) => {
      'worklet';
      look.value = ms && !reducedMotion ? withTiming(next, { duration: ms, easing: SLOWING }) : next;
      const enlarges = isZoomed(next.k);
      if (enlarges === enlarged.value) return;
      enlarged.value = enlarges;
      scheduleOnRN(onZoom, enlarges);
    },
    [look, enlarged, reducedMotion, onZoom],
  );

  useLayoutOnChange([first, width, height], () => {
    if (enlarged.value) show(rest);
  });

  const placed = useRef(false);
  useEffect(() => {
    if (placed.current && !zoomed) show(rest, FIT_MS);
    placed.current = true;
  }, [rest, zoomed, show]);

  const drag = useDrag(
    {
      owns: (travel) => {
        'worklet';
        return enlarged.value && !pinch.value ? isPageDrag(travel, enlarged.value) : null;
      },
      onTake: () => {
        'worklet';
        hold.value = null;
      },
      onMove: (travel) => {
        'worklet';
        if (pinch.value || !enlarged.value) {
          hold.value = null;
          return;
        }
        hold.value ??= { look: look.value, travel };
        const { look: began, travel: from } = hold.value;
        show(zoomedBy(began, began.k, from, travel, { width, height }));
      },
      onRelease: () => {
        'worklet';
      },
    },
    [width, height, show],
  );

  const gestures = useMemo(() => {
    const release = () => {
      'worklet';
      if (!pinch.value) return;
      pinch.value = null;
      if (enlarged.value) scheduleOnRN(onPinched);
      else show(rest, ZOOM_MS);
    };
    const pinching = Gesture.Manual()
      .onTouchesDown(({ allTouches: [one, two], numberOfTouches }, manager) => {
        'worklet';
        if (numberOfTouches !== 2 || !stopTurning()) return;
        pinch.value = { look: look.value, middle: middleOf(one, two), apart: apartOf(one, two) };
        manager.activate();
      })
      .onTouchesMove(({ allTouches: [one, two] }) => {
        'worklet';
        if (!pinch.value || !two) return;
        const { look: began, middle, apart } = pinch.value;
        const k = (began.k * apartOf(one, two)) / apart;
        show(zoomedBy(began, k, middle, middleOf(one, two), { width, height }));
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
        const zoomsIn = !enlarged.value;
        show(zoomsIn ? zoomedBy(look.value, DOUBLE_TAP_ZOOM, at, at, { width, height }) : rest, ZOOM_MS);
      });
    return [drag, pinching, doubleTap];
  }, [drag, width, height, rest, look, pinch, enlarged, show, stopTurning, onPinched]);
  return { look, gestures };
}

function apartOf(one: Point, two: Point): number {
  'worklet';
  return Math.hypot(one.x - two.x, one.y - two.y) || 1;
}

function middleOf(one: Point, two: Point): Point {
  'worklet';
  return { x: (one.x + two.x) / 2, y: (one.y + two.y) / 2 };
}
