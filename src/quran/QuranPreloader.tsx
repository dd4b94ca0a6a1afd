import { useEffect, useEffectEvent } from 'react';
import { pageView } from '@/core/quran/page-view';
import { ayahMarkRows } from '@/core/quran/signs';
import { readerLayers } from '@/core/reader/verse-view';
import { openDocument } from '@/src/platform/documents';
import { rest } from '@/src/platform/rest';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { loadQuranFonts } from './fonts';
import { quranText } from './text';

/** Leaves the first moments after the start to the screens. */
const SETTLED_MS = 1500;

/** Loads the Quran's texts and fonts soon after the start, so that screens have them at once. Draws nothing. */
export function QuranPreloader() {
  const i18n = useI18n();
  const load = useEffectEvent(async () => {
    loadQuranFonts();
    for (const id of readerLayers(settings.read())) {
      await new Promise((done) => quranText.ensure([id], done));
      await rest();
    }
    // The first lookup builds the tables for all ayahs.
    pageView(quranText, 1, settings.read(), i18n);
    await rest();
    ayahMarkRows(1, 1, i18n);
    if (settings.read().quran.readMode === 'page') openDocument('mushaf-pages');
  });
  useEffect(() => {
    const timer = setTimeout(() => load(), SETTLED_MS);
    return () => clearTimeout(timer);
  }, []);
  return null;
}
