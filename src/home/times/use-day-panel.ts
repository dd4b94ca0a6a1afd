import { useCallback, useMemo, useRef, useState } from 'react';
import { type SharedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { FOLD_MS, UNFOLD_MS } from '@/core/home/times-panel';
import { TIMES_EASING } from './use-times-motion';

type DayPanel = {
  /** Whether the panel is mounted. It stays until it has folded. */
  open: boolean;
  /** The same, without waiting for a render. */
  isOpen: () => boolean;
  /** How far it is unfolded, from 0 to 1. */
  progress: SharedValue<number>;
  page: number;
  setPage: (page: number) => void;
  unfold: () => void;
  fold: () => void;
};

/** Unfolds the day panel over the home, always at today, and folds it from wherever a drag has left it. */
export function useDayPanel(reducedMotion: boolean): DayPanel {
  const progress = useSharedValue(0);
  const [open, setOpen] = useState(false);
  const [page, setPage] = useState(0);
  const openNow = useRef(false);

  const setMounted = useCallback((on: boolean) => {
    openNow.current = on;
    setOpen(on);
    setPage(0);
  }, []);

  const unfold = useCallback(() => {
    if (openNow.current) return;
    setMounted(true);
    // Starts with the next frame, when the panel is rendered. Otherwise much of the motion would be over by then.
    scheduleOnUI(() => {
      'worklet';
      progress.value = 0;
      progress.value = withTiming(1, { duration: reducedMotion ? 0 : UNFOLD_MS, easing: TIMES_EASING });
    });
  }, [reducedMotion, progress, setMounted]);

  const fold = useCallback(() => {
    if (!openNow.current) return;
    scheduleOnUI(() => {
      'worklet';
      // Unmounts the panel only once it has folded, since a drag can still stop it on its way.
      progress.value = withTiming(
        0,
        { duration: reducedMotion ? 0 : FOLD_MS, easing: TIMES_EASING },
        (finished) => {
          if (finished) scheduleOnRN(setMounted, false);
        },
      );
    });
  }, [reducedMotion, progress, setMounted]);

  return useMemo(
    () => ({ open, isOpen: () => openNow.current, progress, page, setPage, unfold, fold }),
    [open, progress, page, unfold, fold],
  );
}
