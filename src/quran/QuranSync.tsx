import { useEffect } from 'react';
import { log } from '@/core/document/log';
import { readerLayers } from '@/core/reader/verse-view';
import { openDocument } from '@/src/platform/documents';
import { settings } from '@/src/state/settings';
import { loadQuranFonts } from './fonts';
import { quranText } from './text';

/** After the start the screens come first. */
const SETTLED_MS = 1500;

/** Brings the Quran's texts and fonts near, so that whatever shows them later has them at once. Draws nothing. */
export function QuranSync() {
  useEffect(() => {
    const timer = setTimeout(() => {
      quranText.ensure(readerLayers(settings.read()));
      if (settings.read().quran.readMode === 'page') openDocument('mushaf-pages');
      loadQuranFonts().catch((error) => log('quran-fonts-failed', error));
    }, SETTLED_MS);
    return () => clearTimeout(timer);
  }, []);
  return null;
}
