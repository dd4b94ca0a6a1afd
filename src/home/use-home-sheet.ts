import { useCallback, useMemo, useRef, useState } from 'react';
import type { GestureType } from 'react-native-gesture-handler';
import type Animated from 'react-native-reanimated';
import {
  type AnimatedRef,
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedReaction,
  useScrollOffset,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import {
  type DeckRest,
  SHEET_AT_END,
  SHEET_CAUGHT_SLOP,
  SHEET_NEAR,
  sheetAt,
  sheetBetween,
  sheetDrag,
  sheetGlideMs,
  sheetPullOwner,
  sheetRelease,
  type WorldScroll,
} from '@/core/home/deck-pull';
import { stageTouchWay, TURN_DECIDE } from '@/core/stage/turn';
import { useDrag } from '@/src/ui/use-drag';
import { useOnChange } from '@/src/ui/use-on-change';

export type HomeSheetHandle = {
  /** How far the deck stands above its closed place, in px. */
  lift: SharedValue<number>;
  /** The gesture that pulls the deck. Attach it to a view around stage and deck that doesn't move itself. */
  pull: GestureType;
  /** Whether the deck is up, or on its way. A nudged one isn't: the stage can still be used. */
  raised: boolean;
  /** The same, without waiting for a render. */
  isRaised: () => boolean;
  open: () => void;
  close: () => void;
  /** Raises a closed deck by a share of its range. */
  nudge: (share: number) => void;
  /** Moves a deck that was left between its ends to one of them. */
  settle: () => void;
};

type Props = {
  /** How far the deck can go, in px. When it changes, the deck is closed at once. */
  range: number;
  /** Where the open deck's scrolling body begins, within the area of the pull. */
  bodyTop: number;
  enabled: boolean;
  body: AnimatedRef<Animated.ScrollView>;
  /** How far the world under the deck is scrolled, if it scrolls. */
  world: Readonly<SharedValue<WorldScroll | null>>;
};

const SLOWING = Easing.out(Easing.cubic);

/**
 * Moves the home's deck: it follows the finger, and slides open or shut when released. The returned functions move it
 * too.
 */
export function useHomeSheet({ range, bodyTop, enabled, body, world }: Props): HomeSheetHandle {
  const lift = useSharedValue(0);
  const span = useSharedValue(range);
  const rest = useSharedValue<DeckRest>('closed');
  const gliding = useSharedValue(false);
  /** Stays true until the deck is pulled or opened. */
  const nudged = useSharedValue(false);
  const isDragging = useSharedValue(false);
  const wasStopped = useSharedValue(false);
  const dragStart = useSharedValue(0);
  const bodyOffset = useScrollOffset(body);

  const glide = useCallback(
    (to: number, vy: number) => {
      'worklet';
      if (to > SHEET_AT_END) nudged.value = false;
      const onArrived = () => {
        'worklet';
        gliding.value = false;
        if (to <= SHEET_AT_END) rest.value = 'closed';
        else if (to >= span.value - SHEET_AT_END) rest.value = 'open';
      };
      const duration = sheetGlideMs(lift.value, to, vy, span.value);
      if (duration === 0) {
        lift.value = to;
        onArrived();
        return;
      }
      gliding.value = true;
      // If another motion interrupted this one, that one decides where it ends.
      lift.value = withTiming(to, { duration, easing: SLOWING }, (finished) => {
        if (finished) onArrived();
      });
    },
    [lift, span, rest, gliding, nudged],
  );

  const stop = useCallback(() => {
    'worklet';
    cancelAnimation(lift);
    gliding.value = false;
  }, [lift, gliding]);

  const pull = useDrag(
    {
      testID: 'home.sheet.pull',
      enabled,
      onDown: () => {
        'worklet';
        wasStopped.value = sheetAt(lift.value, span.value) === 'between';
        if (wasStopped.value) stop();
      },
      owns: ({ x, y }, down) => {
        'worklet';
        if (wasStopped.value) return Math.max(Math.abs(x), Math.abs(y)) >= SHEET_CAUGHT_SLOP || null;
        const way = stageTouchWay(x, y, TURN_DECIDE);
        if (way !== 'upright') return way && false;
        const facts = {
          lift: lift.value,
          range: span.value,
          onBody: down.y >= bodyTop,
          bodyOffset: bodyOffset.value,
          world: world.value,
        };
        return sheetPullOwner(y, facts) === 'sheet';
      },
      onTake: () => {
        'worklet';
        stop();
        isDragging.value = true;
        nudged.value = false;
        dragStart.value = lift.value;
      },
      onMove: ({ y }) => {
        'worklet';
        if (!isDragging.value) return; // the phone was turned meanwhile, and the deck is shut
        lift.value = sheetDrag(dragStart.value, y, span.value);
      },
      onRelease: (speed) => {
        'worklet';
        if (!isDragging.value) return;
        isDragging.value = false;
        glide(sheetRelease(lift.value, span.value, rest.value, speed.y), speed.y);
      },
      onUp: () => {
        'worklet';
        // A touch that stopped the deck without dragging it lets it go on.
        if (wasStopped.value && !gliding.value && sheetBetween(lift.value, span.value))
          glide(sheetRelease(lift.value, span.value, rest.value, 0), 0);
        wasStopped.value = false;
      },
    },
    [enabled, bodyTop, world],
  );

  const [raised, setRaised] = useState(false);
  const raisedNow = useRef(false);
  const updateRaised = useCallback(
    (now: boolean) => {
      if (now === raisedNow.current) return;
      raisedNow.current = now;
      setRaised(now);
      if (!now) body.current?.scrollTo({ y: 0, animated: false });
    },
    [body],
  );
  useAnimatedReaction(
    () => !nudged.value && lift.value > span.value * SHEET_NEAR,
    (now, before) => {
      if (before !== null && now !== before) scheduleOnRN(updateRaised, now);
    },
  );

  useOnChange([range, bodyTop], () => {
    scheduleOnUI(() => {
      'worklet';
      stop();
      isDragging.value = false;
      span.value = range;
      lift.value = 0;
      rest.value = 'closed';
    });
    updateRaised(false);
  });

  const actions = useMemo(() => {
    const isResting = () => {
      'worklet';
      return !isDragging.value && !gliding.value;
    };
    return {
      isRaised: () => raisedNow.current,
      open: () =>
        scheduleOnUI(() => {
          'worklet';
          glide(span.value, 0);
        }),
      close: () =>
        scheduleOnUI(() => {
          'worklet';
          glide(0, 0);
        }),
      nudge: (share: number) =>
        scheduleOnUI(() => {
          'worklet';
          if (!isResting() || lift.value > SHEET_AT_END) return;
          glide(span.value * share, 0);
          nudged.value = true;
        }),
      settle: () =>
        scheduleOnUI(() => {
          'worklet';
          if (isResting() && sheetBetween(lift.value, span.value))
            glide(sheetRelease(lift.value, span.value, rest.value, 0), 0);
        }),
    };
  }, [glide, isDragging, gliding, nudged, lift, span, rest]);

  return useMemo(() => ({ lift, pull, raised, ...actions }), [lift, pull, raised, actions]);
}
