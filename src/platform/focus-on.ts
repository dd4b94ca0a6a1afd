// Used only by the browser versions of this folder's files.

export const FOCUSABLE = 'button, [role="button"], input, [tabindex="0"]';

/** Focuses an element without scrolling, even one that the Tab key skips, such as a heading. */
export function focusOn(place: HTMLElement) {
  if (!place.matches(FOCUSABLE)) place.tabIndex = -1;
  place.focus({ preventScroll: true });
}
