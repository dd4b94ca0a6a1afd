import { addChoiceKeys } from './choice-keys';

const SLOP = 10;

/** What a browser does otherwise than a phone, set right once for the whole page. */
export function settlePointer() {
  const ring = document.createElement('style');
  ring.textContent = `
    :focus-visible { outline: 2px solid #f5c27c !important; outline-offset: 2px; }
    input:focus-visible, textarea:focus-visible { outline-offset: -2px; }
    /* It knows no margin around a small button that a finger may touch as well. */
    button::before, [role='link']::before, [role='radio']::before, [role='checkbox']::before, [role='switch']::before, [role='tab']::before {
      content: ''; position: absolute; z-index: -1; top: 50%; left: 50%; transform: translate(-50%, -50%);
      width: max(100%, 44px); height: max(100%, 44px); }
    :root:not([data-keys]) :focus-visible:not(input, textarea), :root [tabindex="-1"]:focus-visible {
      outline: none !important;
    }`;
  document.head.append(ring);

  addChoiceKeys();

  // Who came by finger or mouse needs no ring, which a browser also draws wherever the app has put the focus.
  const byKeys = (on: boolean) => () => void document.documentElement.toggleAttribute('data-keys', on);
  window.addEventListener('keydown', byKeys(true), true);
  window.addEventListener('pointerdown', byKeys(false), true);

  // A mouse that has dragged something still clicks the button it lets go on.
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
