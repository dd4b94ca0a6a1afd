import assert from 'node:assert/strict';
import { surahs } from './packages.mjs';
import { uthmani } from './uthmani.mjs';

/** Verses with a question to think about for a day. */
const THOUGHTS = [
  [54, 17],
  [47, 24],
  [39, 9],
  [57, 16],
  [4, 82],
];

/** Lines of the verses on fasting, for users who make up missed days. */
const FAST_LINES = [
  [
    2,
    184,
    'So whoever among you is ill or on a journey [during them] - then an equal number of days [are to be made up].',
  ],
  [2, 185, 'Allah intends for you ease and does not intend for you hardship'],
];

/** The verse that asks for blessings upon the Prophet ﷺ, read on Fridays. */
const SALAWAT = [33, 56];

/** Takes the verses that the companion quotes from the app's own texts, so that they are exactly the same. */
export function documents() {
  const arabic = uthmani();
  const meaningOf = (surah, ayah) => surahs[surah - 1].verses[ayah - 1].text;
  const thoughts = THOUGHTS.map(([surah, ayah]) => {
    const meaning = meaningOf(surah, ayah);
    const question = meaning
      .match(/[^.?!"]+\?/g)
      ?.at(-1)
      .trim();
    assert.ok(question, `${surah}:${ayah} asks something`);
    return { verse: { surah, from: ayah, to: ayah }, arabic: arabic[surah - 1][ayah - 1], meaning, question };
  });
  const fastLines = FAST_LINES.map(([surah, ayah, text]) => {
    assert.ok(meaningOf(surah, ayah).includes(text), `${surah}:${ayah} says "${text}"`);
    return { verse: { surah, from: ayah, to: ayah }, text, isCut: true };
  });
  const bismillah = arabic[0][0].split(' ').slice(0, 2).join(' ');
  const [surah, ayah] = SALAWAT;
  const salawat = { verse: { surah, from: ayah, to: ayah }, meaning: meaningOf(surah, ayah) };
  return { 'companion.json': { thoughts, fastLines, bismillah, salawat } };
}
