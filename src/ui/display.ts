import { createContext, useCallback, useContext, useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

/** What the user chose about the look of all screens. */
type DisplayChoice = { animation: 'full' | 'reduced' | 'off'; textSize: 'standard' | 'larger' };

export const DisplayContext = createContext<DisplayChoice>({ animation: 'full', textSize: 'standard' });

const LARGER = 1.15;

/** Whether the phone or the settings ask for less motion. */
export function useReducedMotion(): boolean {
  const { animation } = useContext(DisplayContext);
  const [asked, setAsked] = useState(false);
  useEffect(() => {
    let here = true;
    AccessibilityInfo.isReduceMotionEnabled().then(
      (on) => here && setAsked(on),
      () => undefined, // a phone that doesn't tell counts as full motion
    );
    const changes = AccessibilityInfo.addEventListener('reduceMotionChanged', setAsked);
    return () => {
      here = false;
      changes?.remove();
    };
  }, []);
  return asked || animation !== 'full';
}

/** Text sizes in whole points, larger where the user wants that. */
export function useTextScale(): (px: number) => number {
  const { textSize } = useContext(DisplayContext);
  const scale = textSize === 'larger' ? LARGER : 1;
  return useCallback((px) => Math.round(px * scale), [scale]);
}
