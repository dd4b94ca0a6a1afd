import type { HoldBrowserBack } from './browser-back.types';

// A phone's back button goes through the navigation, where a screen can be held back.

export const watchBrowserBack = () => {};

export const holdBrowserBack = ((_hold) => () => {}) satisfies HoldBrowserBack;
