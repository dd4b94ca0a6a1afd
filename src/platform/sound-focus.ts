import { requireOptionalNativeModule } from 'expo';
import type { SoundFocus } from './sound-focus.types';

/** Null as long as `modules/` has no such module: the player library then requests the audio focus. */
export const soundFocus: SoundFocus | null = requireOptionalNativeModule<SoundFocus>('VelmoFocus');
