import { startTransition, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import type { GestureType } from 'react-native-gesture-handler';
import {
  cancelAnimation,
  Easing,
  ReduceMotion,
  type SharedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { sideDrag, sideLanding, stageTouchWay, TURN_DECIDE } from '@/core/stage/turn';
import { useDrag } from '@/src/ui/use-drag';

type SidePager = {
  /** The index of the visible side; a fraction while two sides are in view. */
  position: SharedValue<number>;
  /** Set by the column's layout. */
  sideWidth: SharedValue<number>;
  /** The swipe, for the view around the sides and the lists in them. */
  pan: GestureType;
  /** The side that came to rest last. */
  shown: number;
  isMounted: (side: number) => boolean;
  showSide: (side: number) => void;
};

type Input = {
  /** The stored side. */
  index: number;
  count: number;
  reducedMotion: boolean;
  /** Called when a swipe or tap has come to rest at a side. */
  onRest: (side: number) => void;
};

const TAP_MS = 320;
const FAR_TAP_MS = 420;
const RELEASE_MS = 360;
const CANCEL_MS = 240;
const SLOWING = Easing.out(Easing.poly(3.4));
/** The sides that don't show are built once the first one has settled. */
const MOUNT_OTHERS_MS = 500;

/** Pages between sides by a tap or a swipe. */
export function useSidePager({ index, count, reducedMotion, onRest }: Input): SidePager {
  const last = count - 1;
  const position = useSharedValue(index);
  const sideWidth = useSharedValue(0);
  const dragStart = useSharedValue(index);
  const dragged = useSharedValue(0);
  /** Grows with each movement, so that the end of an older glide is ignored. */
  const glideCount = useSharedValue(0);
  const [shown, setShown] = useState(index);
  const [mounted, setMounted] = useState<'all' | readonly number[]>([index]);
  /** The running movement: a drag, or a glide to the tapped side. */
  const moving = useRef<'drag' | number | null>(null);

  const begin = useEffectEvent(() => {
    moving.current = 'drag';
    setMounted('all');
    Keyboard.dismiss();
  });
  const rest = useEffectEvent((side: number) => {
    if (typeof moving.current === 'number' && moving.current !== side) return;
    moving.current = null;
    setShown(side);
    onRest(side);
  });

  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => setMounted('all')), MOUNT_OTHERS_MS);
    return () => clearTimeout(timer);
  }, []);

  const showAtOnce = useEffectEvent((side: number) => {
    if (moving.current !== null || side === shown) return;
    setShown(side);
    setMounted((now) => (now === 'all' ? now : [...now, side]));
    scheduleOnUI(() => {
      'worklet';
      cancelAnimation(position);
      glideCount.value += 1;
      position.value = side;
    });
  });
  // Shows a side that was chosen elsewhere without a glide.
  useEffect(() => showAtOnce(index), [index]);

  function glide(side: number, duration: number) {
    'worklet';
    cancelAnimation(position);
    glideCount.value += 1;
    const glided = glideCount.value;
    const config = {
      duration: reducedMotion ? 0 : duration,
      easing: SLOWING,
      reduceMotion: ReduceMotion.Never,
    };
    position.value = withTiming(side, config, (finished) => {
      if (finished && glideCount.value === glided) scheduleOnRN(rest, side);
    });
  }

  const showSide = (side: number) => {
    if (side === shown && moving.current === null) return;
    moving.current = side;
    setMounted('all');
    const duration = Math.abs(side - shown) > 1 ? FAR_TAP_MS : TAP_MS;
    scheduleOnUI(() => {
      'worklet';
      glide(side, duration);
    });
  };

  const pan = useDrag(
    {
      testID: 'quran.turn',
      enabled: count > 1,
      owns: ({ x, y }) => {
        'worklet';
        const way = stageTouchWay(x, y, TURN_DECIDE);
        return way && way === 'across';
      },
      onTake: () => {
        'worklet';
        cancelAnimation(position);
        glideCount.value += 1;
        dragStart.value = position.value;
        dragged.value = 0;
        scheduleOnRN(begin);
      },
      onMove: ({ x }) => {
        'worklet';
        dragged.value = x;
        if (!reducedMotion) position.value = sideDrag(dragStart.value, x, sideWidth.value, last);
      },
      onRelease: ({ x }, finished) => {
        'worklet';
        if (finished)
          glide(sideLanding(dragStart.value, dragged.value, sideWidth.value, x, last), RELEASE_MS);
        else glide(Math.round(dragStart.value), CANCEL_MS);
      },
    },
    [count, reducedMotion],
  );
  return {
    position,
    sideWidth,
    pan,
    shown,
    isMounted: (side) => mounted === 'all' || mounted.includes(side),
    showSide,
  };
}
