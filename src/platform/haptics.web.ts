import type { Feel } from './haptics.types';

export const feel = (async () => {}) satisfies Feel;
