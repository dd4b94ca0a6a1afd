import { QURAN_PACKS } from '@/core/content/built-in-voices';
import { readTimings, type Timings, tableTimings } from '@/core/player/timings';
import { addedTables } from '@/src/content/catalog';
import { openDocument, readDocument } from '@/src/platform/documents';

/** The id of a voice whose timings are bundled with the app. */
const builtIn = (id: string) => QURAN_PACKS.find((pack) => pack.id === id)?.id;

const known = new Map<string, Timings>();

/** Returns the timings of a voice. Null until `open` has loaded them. */
function read(id: string): Timings | null {
  const name = builtIn(id);
  const file = !known.has(id) && name ? readDocument(name) : null;
  if (file) known.set(id, readTimings(file));
  return known.get(id) ?? null;
}

/** Loads the timings of a voice. Returns false if that isn't possible now. */
async function open(id: string): Promise<boolean> {
  const name = builtIn(id);
  if (name) return openDocument(name);
  const [cues, words] = await Promise.all([addedTables.cues(id), addedTables.words(id)]);
  if (cues) known.set(id, tableTimings(cues, words));
  return cues !== null;
}

export const timings = { read, open };
