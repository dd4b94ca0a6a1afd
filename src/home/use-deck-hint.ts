import { useEffect, useEffectEvent } from 'react';
import { sqliteStore } from '@/src/platform/key-value';
import { useReducedMotion } from '@/src/ui/display';
import type { HomeSheetHandle } from './use-home-sheet';

const HINT_KEY = 'velmo.hint.deck';
const AFTER_MS = 1100;
const UP_MS = 680;
const SHARE = 0.085;

/** Lets the deck peep out once, on the first day, so that people find it. */
export function useDeckHint(sheet: HomeSheetHandle, isCovered: () => boolean) {
  const reducedMotion = useReducedMotion();
  const hint = useEffectEvent(() => {
    if (sheet.isRaised() || isCovered()) return false;
    remember();
    sheet.nudge(SHARE);
    return true;
  });
  const settle = useEffectEvent(() => sheet.settle());
  useEffect(() => {
    if (reducedMotion || wasSeen()) return;
    let timer = setTimeout(() => {
      if (hint()) timer = setTimeout(() => settle(), UP_MS);
    }, AFTER_MS);
    return () => clearTimeout(timer);
  }, [reducedMotion]);
}

/** A store that can't be read would show it at every start. */
function wasSeen(): boolean {
  try {
    return sqliteStore.get(HINT_KEY) === '1';
  } catch {
    return true;
  }
}

function remember() {
  try {
    sqliteStore.set(HINT_KEY, '1');
  } catch {
    // It shows once more.
  }
}
