import type { NativeListener } from '@/core/listening/native/listener';

export const listenerNative: NativeListener | null = null;
