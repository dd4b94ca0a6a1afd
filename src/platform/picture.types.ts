import type { View } from 'react-native';

/** Saves a picture of a view as a JPEG of this size, and returns its URL. Null if that fails. */
export type TakePicture = (view: View, size: { width: number; height: number }) => Promise<string | null>;
