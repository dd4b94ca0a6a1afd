import { useEffect, useEffectEvent } from 'react';
import { AccessibilityInfo } from 'react-native';
import { announce } from './announce';
import type { UseFocusWithin } from './focus.types';

/** Moves the screen reader into `place` when it opens. Afterwards it returns by itself. */
export const useFocusWithin: UseFocusWithin = (place, open, name) => {
  const enter = useEffectEvent(() => {
    if (place.current) AccessibilityInfo.sendAccessibilityEvent(place.current, 'focus');
    if (name) announce(name); // Android says nothing of a view that only holds others
  });
  useEffect(() => {
    if (open) enter();
  }, [open]);
};
