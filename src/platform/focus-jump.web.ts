import type { FocusJump } from './focus-jump.types';
import { FOCUSABLE, focusOn, isFocusFree } from './focus-on';

/** A new screen takes the focus first, and a closing sheet returns it. */
const SCREEN_MS = 100;

export const focusJump = ((place) => {
  const goOn = () => {
    const first = place?.querySelector<HTMLElement>(FOCUSABLE);
    if (first) focusOn(first);
  };
  const sheet = document.querySelector('dialog[open]');
  if (sheet) sheet.addEventListener('close', goOn);
  else setTimeout(() => navigator.userActivation?.hasBeenActive && isFocusFree() && goOn(), SCREEN_MS);
}) satisfies FocusJump;
