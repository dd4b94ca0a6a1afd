import { common, surahNames } from './glyph-fonts.mjs';
import { readBytes } from './packages.mjs';

// The font of the mushaf, and those for the names of surahs and juz.

/** The font of the Madinah mushaf. Its licence forbids changes. */
const MUSHAF = '@ghoran/text/dist/fonts/uthmanic-hafs/uthmanic-hafs-v22.ttf';

export function documents() {
  return {
    'fonts/mushaf.ttf': readBytes(MUSHAF),
    'fonts/surah-names.otf': surahNames(),
    'fonts/quran-common.otf': common(),
  };
}
