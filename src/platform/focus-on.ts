// For the browser's halves of this folder.

export const FOCUSABLE = 'button, [role="button"], input, [tabindex="0"]';

/** Takes the focus to a place without a jump, also to one that no key leads to, such as a heading. */
export function focusOn(place: HTMLElement) {
  if (!place.matches(FOCUSABLE)) place.tabIndex = -1;
  place.focus({ preventScroll: true });
}
