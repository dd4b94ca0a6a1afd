import type { SoundFocus } from './sound-focus.types';

export const soundFocus: SoundFocus | null = null;
