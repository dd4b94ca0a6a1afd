import { useEffect, useEffectEvent } from 'react';
import { isModalOpen } from '@/src/platform/open-modals';
import { stored } from '@/src/state/stored';
import { useReducedMotion } from '@/src/ui/display';
import type { HomeSheetHandle } from './use-home-sheet';

const seen = stored('velmo.hint.deck');
const AFTER_MS = 1100;
const UP_MS = 680;
const SHARE = 0.085;

/** Raises the deck a little, the first time that the user sees the home, so that they find it. */
export function useDeckHint(sheet: HomeSheetHandle, focused: boolean, isCovered: () => boolean) {
  const reducedMotion = useReducedMotion();
  const hint = useEffectEvent(() => {
    if (sheet.isRaised() || isCovered() || isModalOpen()) return false;
    seen.update(() => 1);
    sheet.nudge(SHARE);
    return true;
  });
  const settle = useEffectEvent(() => sheet.settle());
  useEffect(() => {
    // A store that can't be read would show it at every start.
    if (!focused || reducedMotion || !seen.isLoaded() || seen.read() === 1) return;
    const timer = setTimeout(() => {
      if (hint()) setTimeout(() => settle(), UP_MS);
    }, AFTER_MS);
    return () => clearTimeout(timer);
  }, [focused, reducedMotion]);
}
