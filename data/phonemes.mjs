// Makes the listening model's download: the model, and the phonemes of every word of the Quran. Also what the app itself
// knows of these: their digest, and the passages that begin alike.
import assert from 'node:assert/strict';
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { surahs } from './packages.mjs';
import { ayahSounds, wordsAndStops } from './sounds.mjs';
import { twins } from './twins.mjs';
import { uthmani } from './uthmani.mjs';

const MODEL = join(import.meta.dirname, '../recognition/model/listener.int8.onnx');
/** Raise it with the app's `MODEL_VERSION` when the model or the corpus changes, or phones keep the old one. */
const VERSION = 2;
const PLACE = `packs/models/sorune/${VERSION}`;

export function documents() {
  const quran = corpus();
  const files = {
    'listener.int8.onnx': readFileSync(MODEL),
    'phonemes.json': Buffer.from(JSON.stringify(quran)),
  };
  const listed = Object.entries(files).map(([name, content]) => ({
    name,
    bytes: content.length,
    sha256: createHash('sha256').update(content).digest('hex'),
  }));
  const manifest = { id: 'listener', version: VERSION, files: listed };
  const all = { ...files, 'manifest.json': manifest };
  const served = Object.entries(all).map(([name, content]) => [`${PLACE}/${name}`, content]);
  // The app shows the corpus's words, so it only accepts this very file.
  const { sha256 } = listed.find(({ name }) => name === 'phonemes.json');
  return { ...Object.fromEntries(served), 'corpus.json': { sha256 }, 'twins.json': twins(quran) };
}

function corpus() {
  const texts = uthmani();
  const made = surahs.map(({ number, name, transliteration }, i) => ({
    n: number,
    name,
    nameEn: transliteration,
    ayahs: texts[i].map((ayah, a) => ({ n: a + 1, m: String(a + 1), w: recited(ayah) })),
  }));
  const [basmala] = made[0].ayahs;
  assert.equal(basmala.w.map(([, sounds]) => sounds).join(''), 'بِسمِللَااهِررَحمَاانِررَحِۦۦۦۦم');
  return { v: 2, surahs: made };
}

/** An ayah's words: as printed, as phonemes, and in plain spelling. */
function recited(ayah) {
  const { words } = wordsAndStops(ayah);
  const sounds = ayahSounds(words);
  return words.map((word, i) => [word, sounds[i], plain(word)]);
}

/** Removes the signs that only a mushaf has. */
const plain = (word) => word.replaceAll('ٱ', 'ا').replace(/[\u0653\u06d6-\u06ed]/g, '');
