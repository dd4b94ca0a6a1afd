import type { UpdateNative } from './update-native';

export const updateNative = null as UpdateNative | null;
