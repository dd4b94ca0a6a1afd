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

export type SideTurn = {
  /** Which side stands in the column; between two whole numbers both are in part seen. */
  pos: SharedValue<number>;
  /** How wide a side is; the column tells it when it is laid out. */
  span: SharedValue<number>;
  /** For the box around the sides, and for the lists in them, which lie under it. */
  pan: GestureType;
  /** The side that came to rest last. */
  shown: number;
  isMounted: (side: number) => boolean;
  go: (side: number) => void;
};

type Input = {
  /** The stored side. */
  index: number;
  count: number;
  reducedMotion: boolean;
  /** A turn came to rest there. */
  onRest: (side: number) => void;
};

const TAP_MS = 320;
const FAR_TAP_MS = 420;
const RELEASE_MS = 360;
const BACK_MS = 240;
const SLOWING = Easing.out(Easing.poly(3.4));
/** The sides that don't show are built once the first one has settled. */
const OTHERS_MS = 500;

/** Turns between sides that lie next to each other, by a tap or a swipe. */
export function useSideTurn({ index, count, reducedMotion, onRest }: Input): SideTurn {
  const last = count - 1;
  const pos = useSharedValue(index);
  const span = useSharedValue(0);
  const start = useSharedValue(index);
  const travel = useSharedValue(0);
  /** Whoever moves the sides raises it, and the end of an older glide is void. */
  const turn = useSharedValue(0);
  const [shown, setShown] = useState(index);
  const [mounted, setMounted] = useState<'all' | readonly number[]>([index]);
  /** What runs: a drag, or a glide to the side that was tapped. */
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
    const timer = setTimeout(() => startTransition(() => setMounted('all')), OTHERS_MS);
    return () => clearTimeout(timer);
  }, []);

  const snap = useEffectEvent((side: number) => {
    if (moving.current !== null || side === shown) return;
    setShown(side);
    setMounted((now) => (now === 'all' ? now : [...now, side]));
    scheduleOnUI(() => {
      'worklet';
      cancelAnimation(pos);
      turn.value += 1;
      pos.value = side;
    });
  });
  // A side chosen elsewhere shows at once.
  useEffect(() => snap(index), [index]);

  function glide(side: number, duration: number) {
    'worklet';
    cancelAnimation(pos);
    turn.value += 1;
    const glided = turn.value;
    const config = {
      duration: reducedMotion ? 0 : duration,
      easing: SLOWING,
      reduceMotion: ReduceMotion.Never,
    };
    pos.value = withTiming(side, config, (finished) => {
      if (finished && turn.value === glided) scheduleOnRN(rest, side);
    });
  }

  const go = (side: number) => {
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
        cancelAnimation(pos);
        turn.value += 1;
        start.value = pos.value;
        travel.value = 0;
        scheduleOnRN(begin);
      },
      onMove: ({ x }) => {
        'worklet';
        travel.value = x;
        if (!reducedMotion) pos.value = sideDrag(start.value, x, span.value, last);
      },
      onRelease: ({ x }, finished) => {
        'worklet';
        if (finished) glide(sideLanding(start.value, travel.value, span.value, x, last), RELEASE_MS);
        else glide(Math.round(start.value), BACK_MS);
      },
    },
    [count, reducedMotion],
  );
  return { pos, span, pan, shown, isMounted: (side) => mounted === 'all' || mounted.includes(side), go };
}
