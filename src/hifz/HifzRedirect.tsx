import { useLayoutEffect } from 'react';
import { Redirect } from '@/src/ui/Redirect';
import { showHifzSide } from './hifz';

/** Opens the Quran tab, which has a side for memorising. */
export function HifzRedirect() {
  useLayoutEffect(showHifzSide, []); // before the tab is built
  return <Redirect href="/quran" />;
}
