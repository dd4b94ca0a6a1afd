import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { MODEL_VERSION } from '@/core/listening/model';
import type { CorpusJson } from '@/recognition/quran/corpus';
import { encodePhonemes } from '@/recognition/sound/spelling';
import { ayahSounds, wordsAndStops } from './sounds.mjs';

const PACK = `data/built/packs/models/sorune/${MODEL_VERSION}/`;
const { surahs } = require('./built/packs/models/sorune/2/phonemes.json') as CorpusJson;
const text = require('./built/layers/ar.json') as { surahs: string[][] };

test.each([
  ['a noon before beh', 2, 27, 'مِ۾۾۾ بَعدِ'],
  ['a noon before a hidden letter', 2, 27, 'يَںںںقُضُۥۥنَ'],
  ['a noon melted into yeh', 99, 7, 'فَمَ يييَعمَل'],
  ['a tanween melted into reh, and the stop after it', 11, 41, 'لَغَفُۥۥرُ ررَحِۦۦۦۦم'],
  ['a long vowel before a hamza', 2, 27, 'مَاااا ءَمَرَ'],
  ['a long vowel before a doubled letter', 1, 7, 'وَلَ ضضَااااااللِۦۦۦۦن'],
  ['the name of Allah, and the echo of a stop', 112, 1, 'للَااهُ ءَحَدڇ'],
  ['letters by their names', 19, 1, 'كَاااااافهَاايَااعَيييييںںںصَاااااادڇ'],
  ['a held breath', 83, 14, 'بَلۜ رَاانَ'],
  ['the one bent vowel', 11, 41, 'مَجڇر۪ــهَاا'],
])('%s is heard in %i:%i', (_, surah, ayah, sounds) => {
  const words = surahs[surah - 1].ayahs[ayah - 1].w.map(([, heard]) => heard);
  expect(` ${words.join(' ')} `).toContain(` ${sounds} `);
});

test.each([
  ['a dropped vowel, with an echo', 4, 171, 'لحَققڇ'],
  ['a dropped long vowel', 4, 171, 'وَرُسُلِه'],
  ['a teh that becomes a heh, and a joining hamza after it', 4, 171, 'ثَلَااثَه ءِںںںتَهُۥۥ'],
  ['a lam that no tanween doubles', 4, 171, 'وَلَدڇ لَهُۥۥ'],
  ['a tanween that becomes long', 2, 10, 'مَرَضَاا وَلَهُم'],
])('%s is heard at a stop in %i:%i', (_, surah, ayah, sounds) => {
  const { words, stops } = wordsAndStops(text.surahs[surah - 1][ayah - 1]);
  expect(` ${ayahSounds(words, stops).join(' ')} `).toContain(` ${sounds} `);
});

test('the model has a class for all that a reciter can say', () => {
  const ayahs = surahs.flatMap((surah) => surah.ayahs);
  expect(ayahs.filter(({ w }) => !encodePhonemes(w.map(([, heard]) => heard).join('')))).toEqual([]);
});

test('the listening pack that this app asks for names its files with their true sizes and digests', () => {
  const { version, files } = JSON.parse(readFileSync(`${PACK}manifest.json`, 'utf8'));
  const found = ['listener.int8.onnx', 'phonemes.json'].map((name) => {
    const content = readFileSync(PACK + name);
    return { name, bytes: content.length, sha256: createHash('sha256').update(content).digest('hex') };
  });
  expect({ version, files }).toEqual({ version: MODEL_VERSION, files: found });
});
