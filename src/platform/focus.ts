import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';
import type { UseFocusWithin } from './focus.types';

/** A screen reader goes there. Where it stood before it finds again by itself. */
export const useFocusWithin: UseFocusWithin = (place, open) => {
  useEffect(() => {
    if (open && place.current) AccessibilityInfo.sendAccessibilityEvent(place.current, 'focus');
  }, [open, place]);
};
