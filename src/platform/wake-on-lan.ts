import { requireOptionalNativeModule } from 'expo';
import type { WakeOnLan } from './wake-on-lan.types';

/** Null in a build without the app's own Android module, `modules/phone`. */
export const wakeOnLan: WakeOnLan | null = requireOptionalNativeModule<WakeOnLan>('VelmoTv');
