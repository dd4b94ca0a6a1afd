import type { PlayHaptic } from './haptics.types';

export const playHaptic = (async () => {}) satisfies PlayHaptic;
