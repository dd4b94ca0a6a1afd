import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';
import type { UseFocusWithin } from './focus.types';

/** Moves the screen reader into `place` when it opens. Afterwards it returns by itself. */
export const useFocusWithin: UseFocusWithin = (place, open) => {
  useEffect(() => {
    if (open && place.current) AccessibilityInfo.sendAccessibilityEvent(place.current, 'focus');
  }, [open, place]);
};
