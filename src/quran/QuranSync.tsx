import { useEffect } from 'react';
import { log } from '@/core/document/log';
import { openDocument } from '@/src/platform/documents';
import { loadQuranFonts } from './fonts';

/** After the start the screens come first. */
const SETTLED_MS = 1500;

/** Brings the Quran's texts and fonts near, so that whatever shows them later has them at once. Draws nothing. */
export function QuranSync() {
  useEffect(() => {
    const timer = setTimeout(() => {
      openDocument('ar');
      openDocument('ar-madinah');
      loadQuranFonts().catch((error) => log('quran-fonts-failed', error));
    }, SETTLED_MS);
    return () => clearTimeout(timer);
  }, []);
  return null;
}
