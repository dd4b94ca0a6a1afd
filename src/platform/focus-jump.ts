import type { FocusJump } from './focus-jump.types';

// A phone's screen reader goes on at what is on the screen.
export const focusJump = ((_place) => {}) satisfies FocusJump;
