import { requireOptionalNativeModule } from 'expo';
import {
  alignerOf,
  type ListenerModule,
  type NativeListener,
  wrapListener,
} from '@/core/listening/native/listener';

const module = requireOptionalNativeModule<ListenerModule>('VelmoListener');

/** The phone's own listener; null in a build without it, where the app listens by itself. */
export const listenerNative: NativeListener | null = module && wrapListener(module);

if (module) Object.assign(globalThis, { __velmoAlign: alignerOf(module) });
