import type { View } from 'react-native';

/** Draws what a view shows into a JPEG file of this size, and tells its address; null when that fails. */
export type TakePicture = (view: View, size: { width: number; height: number }) => Promise<string | null>;
