import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import {
  cancelAnimation,
  Easing,
  ReduceMotion,
  type SharedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import type { StageKind } from '@/core/document/terms';
import { landing, mod, stageDrag, stageTouchWay, TURN_DECIDE, turnTarget } from '@/core/stage/turn';
import { useDrag } from '@/src/ui/use-drag';

/** The carousel's motion. All but `next` run on the UI thread, which alone moves the position. */
export type Carousel = {
  count: number;
  pos: SharedValue<number>;
  /** Starts a drag. */
  grab: () => void;
  drag: (dx: number, width: number) => void;
  /** Ends the drag at this speed, in px per ms. */
  release: (vx: number) => void;
  next: () => void;
};

const RELEASE_MS = 360;
const NEXT_MS = 420;
const SLOWING = Easing.out(Easing.poly(3.4));

/** Turns from world to world. `onLand` saves the world on which a turn has ended, and returns whether it could. */
export function useCarousel(
  kinds: readonly StageKind[],
  index: number,
  onLand: (kind: StageKind) => boolean,
): Carousel {
  const count = kinds.length;
  const pos = useSharedValue(index);
  const start = useSharedValue(index);
  /** Counts the motions, so that the end of an older one is ignored. */
  const motionCount = useSharedValue(0);
  /** The worlds at the beginning of the turn that is under way. */
  const kindsAtStart = useRef<readonly StageKind[] | null>(null);

  const begin = useEffectEvent(() => {
    kindsAtStart.current = kinds;
  });
  const onArrived = useEffectEvent((target: number, glided: number) => {
    const landed = landing(kindsAtStart.current ?? kinds, target, kinds);
    kindsAtStart.current = null;
    const saved = landed.kind === undefined || onLand(landed.kind);
    scheduleOnUI(restAt, saved ? landed.index : index, glided);
  });

  /** Comes to rest on a world, unless the carousel has been moved since. */
  function restAt(at: number, since: number) {
    'worklet';
    if (motionCount.value === since) pos.value = at;
  }

  // Shows a world at once that was chosen elsewhere. A turn that is under way finds its own place among the worlds.
  useEffect(() => {
    if (kindsAtStart.current) return;
    scheduleOnUI(() => {
      'worklet';
      if (count === 0) return;
      cancelAnimation(pos);
      motionCount.value += 1;
      pos.value = index;
    });
  }, [index, count, pos, motionCount]);

  return useMemo(() => {
    const glide = (target: number, duration: number) => {
      'worklet';
      const glided = motionCount.value;
      const config = { duration, easing: SLOWING, reduceMotion: ReduceMotion.Never };
      pos.value = withTiming(target, config, (finished) => {
        if (finished) scheduleOnRN(onArrived, target, glided);
      });
    };
    const stop = () => {
      'worklet';
      cancelAnimation(pos);
      motionCount.value += 1;
      // Stays within one round: after many flicks the position would leave the range of the worlds' curves.
      pos.value = mod(pos.value, count);
      start.value = pos.value;
    };
    return {
      count,
      pos,
      grab: () => {
        'worklet';
        stop();
        scheduleOnRN(begin);
      },
      drag: (dx, width) => {
        'worklet';
        pos.value = stageDrag(start.value, dx, width);
      },
      release: (vx) => {
        'worklet';
        glide(turnTarget(start.value, pos.value, vx), RELEASE_MS);
      },
      next: () => {
        if (count < 2) return;
        begin();
        scheduleOnUI(() => {
          'worklet';
          stop();
          glide(Math.round(pos.value) + 1, NEXT_MS);
        });
      },
    };
  }, [count, pos, start, motionCount]);
}

/** The sideways drag that turns the stage. Attach it to a view that doesn't move itself. */
export function useStageTurn(
  { carousel }: { carousel: Carousel },
  { enabled, width }: { enabled: boolean; width: number },
) {
  const { count, grab, drag, release } = carousel;
  return useDrag(
    {
      testID: 'home.turn',
      enabled: enabled && count > 1,
      owns: ({ x, y }) => {
        'worklet';
        const way = stageTouchWay(x, y, TURN_DECIDE);
        return way && way === 'across';
      },
      onTake: grab,
      onMove: ({ x }) => {
        'worklet';
        drag(x, width);
      },
      onRelease: ({ x }) => {
        'worklet';
        release(x);
      },
    },
    [carousel, enabled, width],
  );
}
