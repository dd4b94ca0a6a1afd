import type { BuiltInText } from '@/core/content/built-in-texts';
import type { BuiltInVoice } from '@/core/content/built-in-voices';
import type { CityList } from '@/core/places/cities';
import type { TimingsFile } from '@/core/player/timings';
import type { MushafPageTable } from '@/core/quran/printed-page';
import type { TextLayerFile } from '@/core/quran/text';

/**
 * The app's long documents: texts of the Quran and tables. The browser downloads each on first use; on the phone they
 * are inside the app.
 *
 *     await openDocument('ar');       // before the screen that needs it; true when it is there
 *     readDocument('ar')              // from then on, in the same call; null before
 *
 * A new one takes one line in the table of each twin, and one here with its type.
 */
export type Documents = {
  cities: CityList;
  'mushaf-pages': MushafPageTable;
} & Record<BuiltInText, TextLayerFile> &
  Record<BuiltInVoice, TimingsFile>;

export type DocumentName = keyof Documents;

/** False if it couldn't be loaded. The next call tries again. */
export type OpenDocument = (name: DocumentName) => Promise<boolean>;

export type ReadDocument = <Name extends DocumentName>(name: Name) => Documents[Name] | null;
