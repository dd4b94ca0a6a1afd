import assert from 'node:assert/strict';
import { createHash } from 'node:crypto';
import { read, surahs } from './packages.mjs';
import { markTajweed } from './tajweed.mjs';
import { givenTexts } from './texts.mjs';
import { madinah, uthmani } from './uthmani.mjs';

const LAYERS = {
  ar: uthmani,
  'ar-madinah': () => eachAyah(madinah(), (text, ayah) => `${oneSpaced(text)}\u00a0${arabicDigits(ayah)}`),
  // The package writes the letter ain as "AA".
  'en-translit': () =>
    verses('quran-json/dist/quran_transliteration.json', 'transliteration').map((surah) =>
      surah.map((text) => text.replaceAll('AA', '‘')),
    ),
  en: () => surahs.map((surah) => surah.verses.map((verse) => verse.text)),
  ur: () => verses('quran-json/dist/quran_ur.json', 'translation'),
  'ar-tajweed': () => eachAyah(madinah(), (text) => quarterSign(text) + markTajweed(text)),
  ...givenTexts(),
};

/** Writes a document for each text inside the app, and `layers.json` with their sizes and digests. */
export function documents() {
  const made = {};
  const sizes = {};
  for (const [id, make] of Object.entries(LAYERS)) {
    const document = layer(id, make());
    made[`layers/${id}.json`] = document;
    sizes[id] = { bytes: Buffer.byteLength(JSON.stringify(document)), sha256: document.sha256 };
  }
  return { ...made, 'layers.json': sizes };
}

/** The document of a text. Throws if the text is incomplete. */
export function layer(id, surahs) {
  check(id, surahs);
  return { id, sha256: createHash('sha256').update(JSON.stringify(surahs)).digest('hex'), surahs };
}

function check(id, texts) {
  assert.deepEqual(
    texts.map((surah) => surah.length),
    surahs.map((surah) => surah.total_verses),
    `${id}: ayahs of each surah`,
  );
  for (const text of texts.flat())
    assert.match(text, /^[^ \n\t]+( [^ \n\t]+)*$/, `${id}: single spaces between words`);
}

const eachAyah = (texts, change) => texts.map((surah) => surah.map((text, i) => change(text, i + 1)));

const quarterSign = (text) => text.match(/^۞\u00a0/)?.[0] ?? '';

/** Replaces no-break spaces, except after the quarter sign. */
const oneSpaced = (text) => text.replace(/(?<!^۞)\u00a0/g, ' ');

const arabicDigits = (number) => String(number).replace(/\d/g, (digit) => '٠١٢٣٤٥٦٧٨٩'[digit]);

export const verses = (file, field) => read(file).map((surah) => surah.verses.map((verse) => verse[field]));
