import { createContext, useCallback, useContext, useSyncExternalStore } from 'react';
import { AccessibilityInfo } from 'react-native';
import { Subscribers } from '@/core/subscribers';

/** Settings for the look of all screens. */
type DisplayChoice = { animation: 'full' | 'reduced' | 'off'; textSize: 'standard' | 'larger' };

export const DisplayContext = createContext<DisplayChoice>({ animation: 'full', textSize: 'standard' });

const LARGER = 1.15;

/** Whether the phone's or the app's settings reduce motion. */
export function useReducedMotion(): boolean {
  const { animation } = useContext(DisplayContext);
  const byPhone = useSyncExternalStore(onPhoneChoice, () => reducedByPhone);
  return byPhone || animation !== 'full';
}

let reducedByPhone = false; // as long as it is unknown, motion stays on
let isListening = false;
const subscribers = new Subscribers();

/** Asks the phone only once for all screens: in the browser, one of several listeners can't be removed reliably. */
function onPhoneChoice(notify: () => void) {
  if (!isListening) {
    isListening = true;
    AccessibilityInfo.addEventListener('reduceMotionChanged', setReducedByPhone);
    AccessibilityInfo.isReduceMotionEnabled().then(setReducedByPhone, () => undefined);
  }
  return subscribers.add(notify);
}

function setReducedByPhone(reduced: boolean) {
  reducedByPhone = reduced;
  subscribers.notify();
}

/** Scales a text size by the user's setting, and rounds it. */
export function useTextScale(): (px: number) => number {
  const { textSize } = useContext(DisplayContext);
  const scale = textSize === 'larger' ? LARGER : 1;
  return useCallback((px) => Math.round(px * scale), [scale]);
}
