import { useLayoutEffect } from 'react';
import type { UseFocusWithin } from './focus.types';
import { FOCUSABLE, focusOn } from './focus-on';

export const useFocusWithin: UseFocusWithin = (place, open) => {
  useLayoutEffect(() => {
    if (!open) return;
    const before = document.activeElement as HTMLElement | null;
    const here = place.current as unknown as HTMLElement | null;
    const first = here?.querySelector<HTMLElement>(FOCUSABLE);
    if (first && !here?.contains(before)) focusOn(first);
    return () => {
      // The screen below can take the focus only after the next paint.
      requestAnimationFrame(() => {
        const astray = document.activeElement === document.body || here?.contains(document.activeElement);
        if (astray && before?.isConnected) before.focus({ preventScroll: true });
      });
    };
  }, [open, place]);
};
