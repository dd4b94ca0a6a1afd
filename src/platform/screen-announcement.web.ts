import { useEffect, useRef } from 'react';
import { FOCUSABLE, focusOn } from './focus-on';
import type { UseScreenAnnouncement } from './screen-announcement.types';

const APP = 'Velmo';
/** Leaves out a title bar that is still empty. */
const HEADINGS = ':is(h1, h2, h3, h4, [role="heading"]):is([aria-label], :not(:empty))';
/** How long to wait for a heading, since a screen may have to load its texts first. */
const WAIT_MS = 2000;

export const useScreenAnnouncement: UseScreenAnnouncement = (place, inFront, title) => {
  const last = useRef<HTMLElement | null>(null);
  useEffect(() => {
    const screen = place.current as unknown as HTMLElement;
    const note = ({ target }: FocusEvent) => {
      last.current = target as HTMLElement;
    };
    screen.addEventListener('focusin', note);
    return () => screen.removeEventListener('focusin', note);
  }, [place]);

  useEffect(() => {
    if (!inFront || title === null) return;
    const screen = place.current as unknown as HTMLElement;
    const until = Date.now() + WAIT_MS;
    let frame = 0;
    const gone = new AbortController();
    const arrive = () => {
      const heading = firstIn(document, HEADINGS);
      const name = title || heading?.textContent;
      const before = canBeReached(last.current) ? last.current : null;
      const goal = before ?? heading ?? firstIn(screen, FOCUSABLE);
      if (!(name && goal) && Date.now() < until) {
        frame = requestAnimationFrame(arrive);
        return;
      }
      document.title = name && name.toUpperCase() !== APP.toUpperCase() ? `${name} · ${APP}` : APP;
      // The browser itself announces a page that has just been loaded. A tab that the user pressed keeps the focus.
      if (goal && navigator.userActivation?.hasBeenActive && !canBeReached(document.activeElement))
        focusOn(goal);
      // A sheet that has opened this screen keeps the focus until it has closed.
      document.querySelector('dialog[open]')?.addEventListener('close', arrive, { signal: gone.signal });
    };
    arrive();
    return () => {
      cancelAnimationFrame(frame);
      gone.abort();
    };
  }, [inFront, title, place]);
};

const firstIn = (place: ParentNode, what: string) =>
  Array.from(place.querySelectorAll<HTMLElement>(what)).find(canBeReached);

const canBeReached = (element: Element | null) =>
  element !== null && element !== document.body && element.checkVisibility() && !element.closest('[inert]');
