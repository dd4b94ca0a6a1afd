import { useFonts } from 'expo-font';
import type { UseFamilies } from './fonts.types';

/** They are part of the installed app, and text that was drawn without its family stays so. */
export const useFamilies: UseFamilies = (first, later) => {
  const [loaded, error] = useFonts({ ...first, ...later });
  return loaded || error !== null;
};
