import { useFonts } from 'expo-font';
import type { UseFamilies } from './fonts.types';

/** Waits for all families: they are inside the app, and text drawn before its family has loaded never changes. */
export const useFontFamilies: UseFamilies = (first, later) => {
  const [loaded, error] = useFonts({ ...first, ...later });
  return loaded || error !== null;
};
