import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';

export const require = createRequire(import.meta.url);

const modules = join(import.meta.dirname, '../node_modules');

/** A file inside a package, whether or not the package exports it. */
export const readBytes = (path) => readFileSync(join(modules, path));
export const read = (path) => JSON.parse(readBytes(path).toString());

/** The 114 surahs of the source list, each with its verses in English. */
export const surahs = Array.from({ length: 114 }, (_, i) => read(`quran-json-2/surahs/${i + 1}.en.json`));

/** Cuts a list of all 6,236 ayahs into its surahs. */
export function bySurah(ayahs) {
  let start = 0;
  return surahs.map((surah) => {
    const end = start + surah.total_verses;
    const own = ayahs.slice(start, end);
    start = end;
    return own;
  });
}
