export type Touch = 'light' | 'medium' | 'heavy' | 'success' | 'warning' | 'tick';

/** Makes the phone vibrate. Never rejects, even on phones that can't. */
export type Feel = (touch: Touch) => Promise<void>;
