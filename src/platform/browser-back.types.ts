/** Says false to let the browser go back. Otherwise the screen stays, and `leave` goes back after all. */
export type Hold = (leave: () => void) => boolean;

/** Asks `hold` before the browser's back button reaches the navigation, until the answer is called. */
export type HoldBrowserBack = (hold: Hold) => () => void;
