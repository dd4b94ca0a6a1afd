import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { hasScreenReader } from '@/src/platform/screen-reader';
import { isToastShown, setToastLift, toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';

const HINT_AFTER_MS = 900;
/** The hint is shown once per run of the app. */
let hinted = false;

/** Keeps toasts above the controls, which take `foot` px at the bottom. Also shows the hint on what a tap does. */
export function useReaderToasts(foot: number, inPane: boolean) {
  const { t } = useI18n();
  const lift = foot + 12;
  useFocusEffect(
    useCallback(() => {
      if (inPane) return;
      setToastLift(lift);
      return () => setToastLift(null);
    }, [lift, inPane]),
  );
  useFocusEffect(
    useCallback(() => {
      if (inPane) return; // it would cover the list
      if (hinted || hasScreenReader()) return; // a screen reader's taps hide no bars
      let takeBack = () => {};
      const timer = setTimeout(() => {
        if (isToastShown()) return; // says more than the hint, which comes another time
        hinted = true;
        takeBack = toast(t('reader.r2.hint'));
      }, HINT_AFTER_MS);
      return () => {
        clearTimeout(timer);
        takeBack();
      };
    }, [t, inPane]),
  );
}
