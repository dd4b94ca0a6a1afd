import { requireOptionalNativeModule } from 'expo';
import type { SoundFocus } from './sound-focus.types';

/** Null in a build without such a module: the phone's player asks for the focus by itself. */
export const soundFocus: SoundFocus | null = requireOptionalNativeModule<SoundFocus>('VelmoFocus');
