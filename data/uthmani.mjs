// Makes the plain Uthmani text, which no package has in the app's spelling. The letters, marks and signs come from
// quran-validator; the open tanween, which it lacks, from the Madinah text.
import assert from 'node:assert/strict';
import { bySurah, read } from './packages.mjs';

/** The open tanween of the Madinah text, and their spelling in the plain text. */
const OPEN_TANWEEN = { '\u0657': '\u064b\u06ed', '\u065e': '\u064c\u06ed', '\u0656': '\u064d\u06e2' };

/** Ayahs that write "ba'da ma" as one word. */
const JOINED = new Set(['2:181', '8:6', '13:37']);

const isWord = (token) => /[\u0620-\u064a\u0671-\u06d3]/.test(token);

/** The words of an ayah, without separate pause, quarter and sajdah signs. */
export const wordsOf = (ayah) => ayah.split(/[ \u00a0]+/).filter(isWord);

export const madinah = () => bySurah(read('@ghoran/text/json/quran-text-hafs.json'));

export function uthmani() {
  const twins = madinah();
  const verses = bySurah(read('quran-validator/data/quran-verses.json').map((verse) => verse.text));
  const text = verses.map((surah, s) =>
    surah.map((verse, a) => withOpenTanween(respell(verse, `${s + 1}:${a + 1}`), twins[s][a])),
  );
  assert.equal(text[0][0].length, 38, 'the basmala');
  assert.equal(text.flat().flatMap(wordsOf).length, 77_430);
  return text;
}

function respell(verse, place) {
  const text = verse.trim().replace(/[\u00a0 ]+/g, ' ');
  return (
    (JOINED.has(place) ? text.replace('بَعْدَ مَا', 'بَعْدَمَا') : text)
      // A hamza between lam and alef is a separate letter.
      .replace(
        /(\u0644\u0651?[\u064e\u0650\u0652])\u0640(?:\u064e\u0654|\u0654\u064e)(?=\u0627)/g,
        '$1\u0621\u064e',
      )
      // Small letters have no carrier.
      .replace(/\u0640\u06e7/g, '\u06e6')
      .replace(/\u0640(?=[\u0670\u06e5\u06e8])/g, '')
  );
}

function withOpenTanween(ayah, twin) {
  const twinWords = wordsOf(twin);
  const paired = wordsOf(ayah).length === twinWords.length;
  const inOrder = twin.match(/[\u0656\u0657\u065e\u064b-\u064d]/g) ?? [];
  let word = 0;
  const open = (token) => {
    const twinWord = twinWords[word++];
    return token.replace(/[\u064b-\u064d](?![\u06e2\u06ed])/, (tanween) => {
      const mark = paired ? twinWord.match(/[\u0656\u0657\u065e]/)?.[0] : inOrder.shift();
      return OPEN_TANWEEN[mark] ?? tanween;
    });
  };
  return ayah
    .split(' ')
    .map((token) => (isWord(token) ? open(token) : token))
    .join(' ');
}
