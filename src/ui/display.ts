import { createContext, useCallback, useContext, useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

/** Settings for the look of all screens. */
type DisplayChoice = { animation: 'full' | 'reduced' | 'off'; textSize: 'standard' | 'larger' };

export const DisplayContext = createContext<DisplayChoice>({ animation: 'full', textSize: 'standard' });

const LARGER = 1.15;

/** Whether the phone's or the app's settings reduce motion. */
export function useReducedMotion(): boolean {
  const { animation } = useContext(DisplayContext);
  const [asked, setAsked] = useState(false);
  useEffect(() => {
    let here = true;
    AccessibilityInfo.isReduceMotionEnabled().then(
      (on) => here && setAsked(on),
      () => undefined, // if unknown, motion stays on
    );
    const changes = AccessibilityInfo.addEventListener('reduceMotionChanged', setAsked);
    return () => {
      here = false;
      changes?.remove();
    };
  }, []);
  return asked || animation !== 'full';
}

/** Scales a text size by the user's setting, and rounds it. */
export function useTextScale(): (px: number) => number {
  const { textSize } = useContext(DisplayContext);
  const scale = textSize === 'larger' ? LARGER : 1;
  return useCallback((px) => Math.round(px * scale), [scale]);
}
