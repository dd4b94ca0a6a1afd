import { useLayoutEffect } from 'react';
import type { UseFocusWithin } from './focus.types';

const FOCUSABLE = 'button, [role="button"], input, [tabindex="0"]';

export const useFocusWithin: UseFocusWithin = (place, open) => {
  useLayoutEffect(() => {
    if (!open) return;
    const before = document.activeElement as HTMLElement | null;
    const here = place.current as unknown as HTMLElement | null;
    if (!here?.contains(before)) here?.querySelector<HTMLElement>(FOCUSABLE)?.focus({ preventScroll: true });
    return () => {
      // What lay below can be reached again only once this change is drawn.
      requestAnimationFrame(() => {
        const astray = document.activeElement === document.body || here?.contains(document.activeElement);
        if (astray && before?.isConnected) before.focus({ preventScroll: true });
      });
    };
  }, [open, place]);
};
