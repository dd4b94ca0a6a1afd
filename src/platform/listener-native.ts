import { requireOptionalNativeModule } from 'expo';
import {
  alignerOf,
  type ListenerModule,
  type NativeListener,
  wrapListener,
} from '@/core/listening/native/listener';

const module = requireOptionalNativeModule<ListenerModule>('VelmoListener');

/** Native speech recognition. Null as long as `modules/` has no such module: the app then uses its own. */
export const listenerNative: NativeListener | null = module && wrapListener(module);

if (module) Object.assign(globalThis, { __velmoAlign: alignerOf(module) });
