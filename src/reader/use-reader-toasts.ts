import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import type { ReadMode } from '@/core/document/terms';
import { setToastLift, toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';

const HINTS = { page: 'reader.r2.hint', verse: 'reader.r2.hint.verse' } as const;
const HINT_AFTER_MS = 900;
const HINT_MS = 2600;
/** Each way of reading is explained once in a run of the app. */
const hinted = new Set<ReadMode>();

/** Keeps toasts above what stands at the foot, `foot` from the bottom, and tells newcomers what a touch does. */
export function useReaderToasts(mode: ReadMode, foot: number, inPane: boolean) {
  const { t } = useI18n();
  const lift = foot + 12;
  useFocusEffect(
    useCallback(() => {
      if (inPane) return;
      setToastLift(lift);
      return () => setToastLift(null);
    }, [lift, inPane]),
  );
  useEffect(() => {
    if (hinted.has(mode)) return;
    hinted.add(mode);
    const timer = setTimeout(() => toast(t(HINTS[mode]), HINT_MS), HINT_AFTER_MS);
    return () => clearTimeout(timer);
  }, [mode, t]);
}
