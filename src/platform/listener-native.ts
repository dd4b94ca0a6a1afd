import { requireOptionalNativeModule } from 'expo';
import {
  alignerOf,
  type ListenerModule,
  type NativeListener,
  wrapListener,
} from '@/core/listening/native/listener';

const module = requireOptionalNativeModule<ListenerModule>('VelmoListener');

/** Native speech recognition. Null in a build without it, where the app uses its own. */
export const listenerNative: NativeListener | null = module && wrapListener(module);

if (module) Object.assign(globalThis, { __velmoAlign: alignerOf(module) });
