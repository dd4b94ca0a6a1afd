import { addChoiceKeys } from './choice-keys';

const SLOP = 10;

/** Makes the whole page react to touches, mouse and keys as a phone's app does. */
export function setUpPointer() {
  const ring = document.createElement('style');
  ring.textContent = `
    :focus-visible { outline: 2px solid #f5c27c !important; outline-offset: 2px; }
    input:focus-visible, textarea:focus-visible { outline-offset: -2px; }
    /* Enlarges the touch area of small buttons, like hitSlop on a phone. */
    button::before, [role='link']::before, [role='radio']::before, [role='checkbox']::before, [role='switch']::before, [role='tab']::before {
      content: ''; position: absolute; z-index: -1; top: 50%; left: 50%; transform: translate(-50%, -50%);
      width: max(100%, 44px); height: max(100%, 44px); }
    :root:not([data-keys]) :focus-visible:not(input, textarea), :root [tabindex="-1"]:focus-visible {
      outline: none !important;
    }`;
  document.head.append(ring);

  addChoiceKeys();
  window.addEventListener('keyup', ({ key, target }) => key === 'Tab' && showInRow(target as Element));

  // Hides the focus ring from users of touch and mouse: browsers also draw it when the app itself sets the focus.
  const byKeys = (on: boolean) => () => void document.documentElement.toggleAttribute('data-keys', on);
  window.addEventListener('keydown', byKeys(true), true);
  window.addEventListener('pointerdown', byKeys(false), true);

  // Ignores the click at the end of a mouse drag.
  let from = { x: 0, y: 0 };
  let dragged = false;
  const far = ({ clientX, clientY }: MouseEvent) => Math.hypot(clientX - from.x, clientY - from.y) > SLOP;
  window.addEventListener(
    'pointerdown',
    ({ clientX, clientY }) => {
      from = { x: clientX, y: clientY };
      dragged = false;
    },
    true,
  );
  window.addEventListener(
    'pointermove',
    (event) => {
      dragged ||= event.buttons > 0 && far(event);
    },
    true,
  );
  window.addEventListener(
    'click',
    (event) => {
      if (dragged && event.detail > 0) event.stopPropagation();
    },
    true,
  );
}

/** Free space that is kept beside a card or chip in a row. */
const BESIDE = 18;

/** Scrolls a horizontal list to show an element whole. Browsers leave it where it is if a small part is in view. */
function showInRow(element: Element) {
  let row = element.parentElement;
  while (row && getComputedStyle(row).overflowX !== 'auto') row = row.parentElement;
  if (!row) return;
  const { left, right } = element.getBoundingClientRect();
  const room = row.getBoundingClientRect();
  if (right > room.right) row.scrollLeft += right - room.right + BESIDE;
  else if (left < room.left) row.scrollLeft += left - room.left - BESIDE;
}
