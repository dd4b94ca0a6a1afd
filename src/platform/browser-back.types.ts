/** Returns false to let the browser go back, or true to stay. `leave` then goes back later. */
export type BackInterceptor = (leave: () => void) => boolean;

/** Calls `hold` before the browser's back button reaches the navigation. Returns a function that stops this. */
export type HoldBrowserBack = (hold: BackInterceptor) => () => void;
