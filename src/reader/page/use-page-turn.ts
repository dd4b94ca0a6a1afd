import { useCallback } from 'react';
import type { GestureType } from 'react-native-gesture-handler';
import {
  cancelAnimation,
  Easing,
  type SharedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { PAGE_COUNT } from '@/core/quran/units';
import { isPageDrag, pageDragOffset, turnAfterDrag } from '@/core/reader/page-touch';
import { useDrag } from '@/src/ui/use-drag';
import { useLayoutOnChange } from '@/src/ui/use-on-change';

type Input = {
  /** The first page that is shown, and how many are. */
  first: number;
  span: 1 | 2;
  width: number;
  covered: boolean;
  reducedMotion: boolean;
  /** While the page is enlarged, a drag doesn't turn it. Only read here. */
  enlarged: Readonly<SharedValue<boolean>>;
  onTurn: (page: number) => void;
};

type PageTurn = {
  /** The first page in view; a fraction while the pages move. */
  position: SharedValue<number>;
  drag: GestureType;
  /** Puts the pages back and ignores the rest of this touch. False if they are already turning to others. */
  stopTurning: () => boolean;
};

const TURN_MS = 280;
const SLOWING = Easing.out(Easing.quad);

/** Turns pages by a drag. Changes their place, never their size. */
export function usePageTurn(input: Input): PageTurn {
  const { first, span, width, covered, reducedMotion, enlarged, onTurn } = input;
  const position = useSharedValue(first);
  /** True from the release of a drag until the pages that it turns to are shown. */
  const turning = useSharedValue(false);
  /** This touch doesn't turn pages any more. */
  const stopped = useSharedValue(false);
  const travelled = useSharedValue(0);

  // Also when the phone is turned meanwhile: with two pages beside each other, the next one may be open already.
  useLayoutOnChange([first, span], () => {
    cancelAnimation(position);
    position.value = first;
    turning.value = false;
  });

  const stopTurning = useCallback(() => {
    'worklet';
    if (turning.value) return false;
    stopped.value = true;
    position.value = first;
    return true;
  }, [first, position, turning, stopped]);

  const drag = useDrag(
    {
      testID: 'reader.pages',
      onDown: () => {
        'worklet';
        stopped.value = false;
      },
      owns: (travel) => {
        'worklet';
        if (turning.value) return null; // it may go on once that is over
        if (stopped.value || enlarged.value || covered) return false;
        return isPageDrag(travel, enlarged.value);
      },
      onTake: () => {
        'worklet';
        travelled.value = 0;
      },
      onMove: ({ x }) => {
        'worklet';
        if (stopped.value) return;
        travelled.value = x;
        position.value = first + (pageDragOffset(x, first === 1, first + span > PAGE_COUNT) / width) * span;
      },
      onRelease: (speed, finished) => {
        'worklet';
        if (stopped.value) return;
        const to = first + (finished ? turnAfterDrag(travelled.value, speed.x, width) : 0) * span;
        const turns = to !== first && to >= 1 && to <= PAGE_COUNT;
        turning.value = turns;
        position.value = withTiming(
          turns ? to : first,
          { duration: reducedMotion ? 0 : TURN_MS, easing: SLOWING },
          (arrived) => {
            'worklet';
            if (arrived && turns) scheduleOnRN(onTurn, to);
          },
        );
      },
    },
    [first, span, width, covered, reducedMotion, onTurn],
  );
  return { position, drag, stopTurning };
}
