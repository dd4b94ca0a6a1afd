// Used only by the browser versions of this folder's files.

export const FOCUSABLE = 'button, [role="button"], input, [tabindex="0"]';

let given: HTMLElement | null = null;

/** Focuses an element without scrolling, even one that the Tab key skips, such as a heading. */
export function focusOn(place: HTMLElement) {
  if (!place.matches(FOCUSABLE)) place.tabIndex = -1;
  place.focus({ preventScroll: true });
  given = place;
}

/** Whether the focus is where the app has put it, or nowhere, so that the user isn't pressing anything there. */
export const isFocusFree = () => [document.body, given].includes(document.activeElement as HTMLElement);
