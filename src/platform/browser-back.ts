import type { HoldBrowserBack } from './browser-back.types';

// A phone's back button goes through the navigation, which can already keep a screen open.

export const watchBrowserBack = () => {};

export const interceptBrowserBack = ((_hold) => () => {}) satisfies HoldBrowserBack;
