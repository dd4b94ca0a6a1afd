import { router } from 'expo-router';
import { useEffect } from 'react';
import { showHifzSide } from './hifz';

/** Opens the Quran tab, which has a side for memorising. */
export function HifzRedirect() {
  useEffect(() => {
    showHifzSide(); // before the tab is built
    router.dismissTo('/quran'); // `replace` would put a second set of tabs over the first
  }, []);
  return null;
}
