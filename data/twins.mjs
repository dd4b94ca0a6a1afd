// Finds twins: two passages that begin with the same words and then go on differently.

const { require } = await import('tsx/cjs/api');
const { letters } = require('../core/listening/heard-words.ts', import.meta.url);

/** How many words they share. */
const SHARED = 5;
/** Words that occur in more places are a refrain, and ignored. */
const MAX_PLACES = 40;
/** Places in the same surah must be at least this many ayahs apart. */
const MIN_AYAH_GAP = 2;

/** Reduces a word to the letters that are compared, without the differences in writing hamza. */
const normalize = (text) =>
  letters(text)
    .replace(/[\u0622\u0623\u0625\u0671\u0672\u0673\u0675]/g, 'ا')
    .replace(/[\u0649\u0626]/g, 'ي')
    .replace(/\u0629/g, 'ه')
    .replace(/\u0624/g, 'و')
    .replace(/\u0621/g, '');

/** The two places of each pair as flat numbers: surah, ayah and word of the one, then of the other. */
export function twins({ surahs }) {
  const places = [];
  const words = [];
  for (const { n: surah, ayahs } of surahs)
    for (const { n: ayah, w } of ayahs)
      for (const [word, [, , text]] of w.entries()) {
        places.push([surah, ayah, word]);
        words.push(normalize(text));
      }

  const starts = new Map();
  for (let at = 0; at + SHARED < words.length; at++) {
    const run = words.slice(at, at + SHARED).join(' ');
    if (!starts.has(run)) starts.set(run, []);
    starts.get(run).push(at);
  }

  const near = ([surah, ayah], [its, other]) => surah === its && Math.abs(ayah - other) < MIN_AYAH_GAP;
  const pairs = [];
  for (const found of starts.values()) {
    if (found.length > MAX_PLACES) continue;
    for (const [i, a] of found.entries())
      for (const b of found.slice(i + 1))
        if (words[a + SHARED] !== words[b + SHARED] && !near(places[a], places[b]))
          pairs.push([...places[a], ...places[b]]);
  }
  return { n: SHARED, pairs };
}
