import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';

export const require = createRequire(import.meta.url);

const modules = join(import.meta.dirname, '../node_modules');

/** The path of a file inside a package, even if the package doesn't export it. */
export const readBytes = (path) => readFileSync(join(modules, path));
export const read = (path) => JSON.parse(readBytes(path).toString());

/** The 114 surahs, each with its verses in English. */
export const surahs = Array.from({ length: 114 }, (_, i) => read(`quran-json-2/surahs/${i + 1}.en.json`));

/** Splits a list of all 6,236 ayahs into surahs. */
export function bySurah(ayahs) {
  let start = 0;
  return surahs.map((surah) => {
    const end = start + surah.total_verses;
    const own = ayahs.slice(start, end);
    start = end;
    return own;
  });
}
