export type Touch = 'light' | 'medium' | 'heavy' | 'success' | 'warning' | 'tick';

/** Lets the phone be felt. Never fails: one without a motor stays still. */
export type Feel = (touch: Touch) => Promise<void>;
