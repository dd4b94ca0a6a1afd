export type Haptic = 'light' | 'medium' | 'heavy' | 'success' | 'warning' | 'tick';

/** Makes the phone vibrate. Never rejects, even on phones that can't. */
export type PlayHaptic = (touch: Haptic) => Promise<void>;
