import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { ReadMode } from '@/core/document/terms';
import { useDockSpace } from '@/src/player/dock/Panel';
import { setToastLift, toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';

const HINTS = { page: 'reader.r2.hint', verse: 'reader.r2.hint.verse' } as const;
const HINT_AFTER_MS = 900;
const HINT_MS = 2600;
/** Each way of reading is explained once in a run of the app. */
const hinted = new Set<ReadMode>();

/** Keeps toasts above the dock, and tells newcomers what a touch does. */
export function useReaderToasts(mode: ReadMode, barsShown: boolean, inPane: boolean) {
  const { t } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const dock = useDockSpace();
  const lift = bottom + (barsShown ? dock + 12 : 28);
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
