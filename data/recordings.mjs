// Reads recordings from data/recordings/, which has a folder for each voice, with files such as 112.mp3. Beside them
// is timings.json, in milliseconds of each file:
//
//     { "cues": { "112": [[0, 3200], …] }, "words": { "112": [[[0, 1], [580, 2]], …] } }
//
// `cues` has the start and end of each ayah, `words` each word's start and its place among the tokens of the text.
import assert from 'node:assert/strict';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { surahs } from './packages.mjs';

const folder = join(import.meta.dirname, 'recordings');
const fileOf = (voice) => join(folder, voice, 'timings.json');

/** When one of these files changes, the documents are made again. */
export const recordedFiles = () =>
  existsSync(folder) ? readdirSync(folder).sort().map(fileOf).filter(existsSync) : [];

/** The measured timings of a voice, by surah. Empty if there are no recordings. */
export function recordedTimings(voice) {
  const { cues = {}, words = {} } = existsSync(fileOf(voice)) ? JSON.parse(readFileSync(fileOf(voice))) : {};
  for (const [table, of] of Object.entries({ cues, words })) {
    for (const [surah, ayahs] of Object.entries(of)) {
      const place = `${voice}: ${table} of surah ${surah}`;
      assert.equal(ayahs.length, surahs[surah - 1]?.total_verses, place);
    }
  }
  return { cues, words };
}
