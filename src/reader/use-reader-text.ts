import { useDeferredValue, useMemo, useState } from 'react';
import { isBuiltInText, TAJWEED_LAYER } from '@/core/content/built-in-texts';
import { type Settings, withQuran } from '@/core/document/document';
import { readerLayers } from '@/core/reader/verse-view';
import { useQuranFonts } from '@/src/quran/fonts';
import { quranText, useLayers } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { useStableValue } from '@/src/ui/use-stable-value';

export type ReaderText = ReturnType<typeof useReaderText>;

/** Loads the texts and fonts that the user reads in. */
export function useReaderText() {
  const choices = useDeferredValue(settings.use(textChoices));
  const layers = useMemo(() => readerLayers(choices), [choices]);
  const bundled = useLayers(layers.filter(isBuiltInText));
  const downloaded = useLayers(layers.filter((id) => !isBuiltInText(id)));
  const fonts = useQuranFonts();
  const isLoaded = bundled !== 'coming' && fonts;
  const [isReady, setIsReady] = useState(isLoaded);
  if (!isReady && isLoaded) setIsReady(true);
  return {
    /** The settings that the text depends on. */
    choices,
    /** True from the first time on: the old text stays on the screen while another one loads. */
    isReady,
    /** Reads the loaded texts. Another object once one more has loaded. */
    texts: useStableValue({ has: quranText.has, ayah: quranText.ayah }, [bundled, downloaded]),
    hasTajweed: choices.quran.tajweed && quranText.has(TAJWEED_LAYER.id),
  };
}

/** The settings without the stored places. These change with every ayah, and would redraw the whole text. */
const textChoices = (all: Settings): Settings =>
  withQuran(all, { resume: null, heard: null, readings: [], plans: [] });
