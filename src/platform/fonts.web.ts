import { loadAsync, useFonts } from 'expo-font';
import { useEffect } from 'react';
import { log } from '@/core/document/log';
import type { UseFamilies } from './fonts.types';

export const useFontFamilies: UseFamilies = (first, later) => {
  const [loaded, error] = useFonts(first);
  const ready = loaded || error !== null;
  useEffect(() => {
    if (ready) loadAsync(later).catch((reason) => log('font-not-loaded', reason));
  }, [ready, later]);
  return ready;
};
