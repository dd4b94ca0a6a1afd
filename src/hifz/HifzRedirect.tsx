import { router } from 'expo-router';
import { useEffect } from 'react';
import { showHifzSide } from './hifz';

/** Memorising lives in the Quran tab. */
export function HifzRedirect() {
  useEffect(() => {
    showHifzSide(); // before the tab is built
    router.replace('/quran');
  }, []);
  return null;
}
