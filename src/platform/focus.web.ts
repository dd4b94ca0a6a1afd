import { useLayoutEffect } from 'react';
import type { UseFocusWithin } from './focus.types';

const FOCUSABLE = 'button, [role="button"], input, [tabindex="0"]';

/** Who came by finger or mouse needs no ring, which a browser draws wherever nothing had the focus before. */
function hideRing(button: HTMLElement) {
  button.style.setProperty('outline', 'none', 'important');
  button.addEventListener('blur', () => button.style.removeProperty('outline'), { once: true });
}

export const useFocusWithin: UseFocusWithin = (place, open) => {
  useLayoutEffect(() => {
    if (!open) return;
    const before = document.activeElement as HTMLElement | null;
    const here = place.current as unknown as HTMLElement | null;
    const first = here?.querySelector<HTMLElement>(FOCUSABLE);
    if (first && !here?.contains(before)) {
      if (!before?.matches(':focus-visible')) hideRing(first);
      first.focus({ preventScroll: true });
    }
    return () => {
      // What lay below can be reached again only once this change is drawn.
      requestAnimationFrame(() => {
        const astray = document.activeElement === document.body || here?.contains(document.activeElement);
        if (astray && before?.isConnected) before.focus({ preventScroll: true });
      });
    };
  }, [open, place]);
};
