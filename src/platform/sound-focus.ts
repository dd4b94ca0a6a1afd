import { requireOptionalNativeModule } from 'expo';
import type { SoundFocus } from './sound-focus.types';

/** Null in a build without the native module: the player library then requests the audio focus. */
export const soundFocus: SoundFocus | null = requireOptionalNativeModule<SoundFocus>('VelmoFocus');
