import type { BuiltInVoice } from '@/core/content/built-in';
import type { CityList } from '@/core/places/cities';
import type { TimingsFile } from '@/core/player/timings';
import type { MushafPageTable } from '@/core/quran/printed-page';
import type { TextLayerFile } from '@/core/quran/text';

/**
 * The long documents that travel with the app: texts of the Quran, tables. In the browser they stand beside the first
 * script and are loaded when first asked for; on the phone they are there at once.
 *
 *     await openDocument('ar');       // before the screen that needs it; true when it is there
 *     readDocument('ar')              // from then on, in the same call; null before
 *
 * A new one takes one line in the table of each twin, and one here with its type.
 */
export type Documents = {
  cities: CityList;
  ar: TextLayerFile;
  'ar-madinah': TextLayerFile;
  'ar-tajweed': TextLayerFile;
  'en-translit': TextLayerFile;
  en: TextLayerFile;
  ur: TextLayerFile;
  /** Null in builds that weren't given them: data/texts.mjs. */
  'ar-indopak': TextLayerFile;
  'ur-roman': TextLayerFile;
  'mushaf-pages': MushafPageTable;
} & Record<BuiltInVoice, TimingsFile>;

export type DocumentName = keyof Documents;

/** False when it couldn't be loaded: the next call tries again. */
export type OpenDocument = (name: DocumentName) => Promise<boolean>;

export type ReadDocument = <Name extends DocumentName>(name: Name) => Documents[Name] | null;
