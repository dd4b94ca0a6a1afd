import { useCallback, useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import type { GestureType } from 'react-native-gesture-handler';
import {
  cancelAnimation,
  Easing,
  type SharedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import {
  EASE_POINTS,
  FOLD_BACK_MS,
  foldRelease,
  foldShare,
  PAGE_DRAG_MS,
  PAGE_MS,
  PAGE_SAME_MS,
  pagePos,
  pageRelease,
  timesTouch,
} from '@/core/home/times-panel';
import { useDrag } from '@/src/ui/use-drag';

type Props = {
  /** The day that is shown, and how many there are. */
  page: number;
  count: number;
  /** Skips all animations. */
  reducedMotion: boolean;
  /** How far the panel is unfolded, from 0 to 1. Its owner unfolds and folds it; a drag moves it in between. */
  progress: SharedValue<number>;
  onPage: (page: number) => void;
  onFold: () => void;
};

type TimesMotion = {
  /** Where the row of pages stands: day 2 rests at 2. */
  position: SharedValue<number>;
  /** Measured by the panel: a page's width and the panel's height. */
  width: SharedValue<number>;
  height: SharedValue<number>;
  /** How far each day's list is scrolled. */
  offsets: SharedValue<readonly number[]>;
  /** The drags of the header and of the days. */
  head: GestureType;
  days: GestureType;
  /** Slides to a neighbouring day, and jumps to one that is farther away. */
  showDay: (to: number) => void;
};

/** Assumed until the panel is laid out. */
const USUAL_HEIGHT = 1000;

export const TIMES_EASING = Easing.bezier(...EASE_POINTS);

/** Turns the panel's days and folds the panel, by drags and by its buttons. */
export function useTimesMotion({ page, count, reducedMotion, progress, onPage, onFold }: Props): TimesMotion {
  const position = useSharedValue(page);
  const isMoving = useSharedValue(false);
  const width = useSharedValue(0);
  const height = useSharedValue(USUAL_HEIGHT);
  const offsets = useSharedValue<readonly number[]>([]);

  // An animation ends later than it began, so it reads the props of that moment.
  const latest = useRef({ page, onPage, onFold });
  useLayoutEffect(() => {
    latest.current = { page, onPage, onFold };
  });
  const reportPage = useCallback((to: number) => {
    if (to !== latest.current.page) latest.current.onPage(to);
  }, []);
  const fold = useCallback(() => latest.current.onFold(), []);

  const glideTo = useCallback(
    (to: number, duration: number) => {
      'worklet';
      const arrive = () => {
        'worklet';
        isMoving.value = false;
        scheduleOnRN(reportPage, to);
      };
      if (duration <= 0) {
        position.value = to;
        arrive();
        return;
      }
      isMoving.value = true;
      // If another motion interrupted this one, that one decides where it ends.
      position.value = withTiming(to, { duration, easing: TIMES_EASING }, (finished) => {
        if (finished) arrive();
      });
    },
    [position, isMoving, reportPage],
  );

  useEffect(() => {
    scheduleOnUI(() => {
      'worklet';
      if (!isMoving.value && Math.round(position.value) !== page) position.value = page;
    });
  }, [page, position, isMoving]);

  const showDay = useCallback(
    (target: number) => {
      const to = Math.min(count - 1, Math.max(0, target));
      const away = Math.abs(to - latest.current.page);
      const duration = reducedMotion || away > 1 ? 0 : away === 0 ? PAGE_SAME_MS : PAGE_MS;
      scheduleOnUI(glideTo, to, duration);
    },
    [count, reducedMotion, glideTo],
  );

  const shared = {
    count,
    reducedMotion,
    progress,
    position,
    isMoving,
    width,
    height,
    offsets,
    glideTo,
    fold,
  };
  const head = useTimesPan('home.times.head', true, shared);
  const days = useTimesPan('home.times.days', false, shared);
  return useMemo(
    () => ({ position, width, height, offsets, head, days, showDay }),
    [position, width, height, offsets, head, days, showDay],
  );
}

type Shared = Pick<Props, 'count' | 'reducedMotion' | 'progress'> &
  Pick<TimesMotion, 'position' | 'width' | 'height' | 'offsets'> & {
    isMoving: SharedValue<boolean>;
    glideTo: (to: number, duration: number) => void;
    fold: () => void;
  };

/** A drag across turns the days; one down folds the panel, on the days only from the top of the shown list. */
function useTimesPan(testID: string, onHead: boolean, shared: Shared) {
  const { count, reducedMotion, progress, position, isMoving, width, height, offsets, glideTo, fold } =
    shared;
  const folding = useSharedValue(false);
  const start = useSharedValue(0);
  const travelled = useSharedValue({ x: 0, y: 0 });
  return useDrag(
    {
      testID,
      owns: ({ x, y }) => {
        'worklet';
        const atTop = onHead || (offsets.value[Math.round(position.value)] ?? 0) <= 1;
        const owner = timesTouch(x, y, atTop);
        folding.value = owner === 'fold';
        return owner && owner !== 'list';
      },
      onTake: () => {
        'worklet';
        isMoving.value = true;
        cancelAnimation(position);
        travelled.value = { x: 0, y: 0 };
        if (folding.value) cancelAnimation(progress);
        // The panel may be caught while it still unfolds, and goes on from there.
        start.value = folding.value ? (1 - progress.value) * height.value : position.value;
      },
      onMove: (travel) => {
        'worklet';
        travelled.value = travel;
        if (folding.value) progress.value = foldShare(start.value + travel.y, height.value);
        else position.value = pagePos(start.value, travel.x, count, width.value);
      },
      onRelease: (speed, finished) => {
        'worklet';
        const { x, y } = travelled.value;
        if (!folding.value) {
          const from = Math.round(start.value);
          const to = finished ? pageRelease(x, speed.x, from, count, width.value) : from;
          glideTo(to, reducedMotion ? 0 : PAGE_DRAG_MS);
          return;
        }
        if (finished && foldRelease(y, speed.y, height.value)) scheduleOnRN(fold);
        else
          progress.value = withTiming(1, {
            duration: reducedMotion ? 0 : FOLD_BACK_MS,
            easing: TIMES_EASING,
          });
        // The drag may have stopped the days between two pages.
        const nearest = Math.min(count - 1, Math.max(0, Math.round(position.value)));
        if (position.value === nearest) isMoving.value = false;
        else glideTo(nearest, reducedMotion ? 0 : PAGE_DRAG_MS);
      },
    },
    [count, reducedMotion, progress],
  );
}
