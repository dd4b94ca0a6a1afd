import { requireOptionalNativeModule } from 'expo';
import type { OnHeadphonesOut } from './headphones.types';

type Sound = { addListener(event: 'headphonesOut', run: () => void): { remove(): void } };

/** Null in a build without the app's own Android module, `modules/phone`. */
const sound = requireOptionalNativeModule<Sound>('VelmoSound');

export const onHeadphonesOut = ((run) => {
  const subscription = sound?.addListener('headphonesOut', run);
  return () => subscription?.remove();
}) satisfies OnHeadphonesOut;
