import { loadAsync } from 'expo-font';
import { useEffect } from 'react';
import { log } from '@/core/document/log';
import type { Script } from '@/core/quran/script-verse';
import { indopakFont } from '@/data/built/texts';
import { createSharedState } from '@/src/state/shared-state';

// The fonts of the Quran's texts. They load after the first screen. Call `useQuranFonts` where you draw with them.

/** The Madinah script, whose numbers it draws in their ornament. */
export const MUSHAF_FONT = 'VelmoMushaf';
export const TAJWEED_FONT = 'VelmoTajweed_600SemiBold';
/** The glyphs of `core/quran/glyphs.ts`. */
export const SURAH_NAME_FONT = 'QCFSurahNames';
export const QURAN_COMMON_FONT = 'QCFCommon';
/** The IndoPak script, in builds that were given it. */
export const INDOPAK_FONT = 'VelmoIndoPak';

/** The font of each script, and its lines' height in type sizes. */
export const SCRIPT_FACES: Record<Script, { family: string; leading: number }> = {
  madinah: { family: MUSHAF_FONT, leading: 2.05 },
  indopak: { family: INDOPAK_FONT, leading: 2.1 },
};

/** The family for the `font` of a text layer. */
export const scriptFamily = (layerFont: string | undefined) =>
  layerFont === 'indopak' ? INDOPAK_FONT : MUSHAF_FONT;

const mushaf = require('../../data/built/fonts/mushaf.ttf') as number;
const indopak = indopakFont();

const QURAN_FONTS = {
  [MUSHAF_FONT]: mushaf,
  // The coloured text is the same text.
  [TAJWEED_FONT]: mushaf,
  [SURAH_NAME_FONT]: require('../../data/built/fonts/surah-names.otf') as number,
  [QURAN_COMMON_FONT]: require('../../data/built/fonts/quran-common.otf') as number,
  ...(indopak !== null && { [INDOPAK_FONT]: indopak }),
};

const state = createSharedState<'coming' | 'there' | 'failed'>('coming');
let asked = false;

/**
 * Loads the fonts once: on a second call, Expo would report a font as loaded that is still loading. Call it again after
 * a failure.
 */
export function loadQuranFonts() {
  if (asked) return;
  asked = true;
  loadAsync(QURAN_FONTS)
    .then(() => state.set('there'))
    .catch((error) => {
      log('quran-fonts-failed', error);
      asked = false;
      state.set('failed');
    });
}

/** Whether the fonts have finished loading. Also true after a failure: the text is then drawn in another font. */
export function useQuranFonts(): boolean {
  useEffect(loadQuranFonts, []);
  return state.use() !== 'coming';
}

/** Whether the fonts are loaded, without loading them. For components that a list draws many times. */
export const useFontsLoaded = () => state.use() === 'there';
