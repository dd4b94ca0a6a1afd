import type { WordPlace } from '@/recognition/quran/places';
import { letters } from './heard-words';
import type { WordBook } from './word-book';

// Many passages begin with the words of another and then go on differently. A reciter may slide from one
// into the other, and the recogniser then keeps searching in the first.

/** The same `n` words stand at both places, and other words follow them. */
export type TwinPair = { n: number; home: WordPlace; other: WordPlace };

export type TwinIndex = { at(place: WordPlace): readonly TwinPair[] };

const DEFAULT_BUILD = {
  n: 5,
  /** Words that occur in more places are a refrain, and ignored. */
  maxPlaces: 40,
  /** Places in the same surah must be at least this many ayahs apart. */
  minAyahGap: 2,
  surahs: 114,
};

export const key = ({ surah, ayah, word }: WordPlace) => `${surah}:${ayah}:${word}`;

/** Reduces a word to the letters that are compared, without the differences in writing hamza. */
export const normalize = (text: string) =>
  letters(text)
    .replace(/[\u0622\u0623\u0625\u0671\u0672\u0673\u0675]/g, 'ا')
    .replace(/[\u0649\u0626]/g, 'ي')
    .replace(/\u0629/g, 'ه')
    .replace(/\u0624/g, 'و')
    .replace(/\u0621/g, '');

export function buildTwinIndex(book: WordBook, options: Partial<typeof DEFAULT_BUILD> = {}): TwinIndex {
  const { n, maxPlaces, minAyahGap, surahs } = { ...DEFAULT_BUILD, ...options };
  const places: WordPlace[] = [];
  const words: string[] = [];
  const normalized = new Map<string, string>(); // most words occur many times
  for (let surah = 1; surah <= surahs; surah++)
    for (let ayah = 1; ayah <= book.ayahCount(surah); ayah++)
      for (const [word, { text }] of (book.words(surah, ayah) ?? []).entries()) {
        const plain = normalized.get(text) ?? normalize(text);
        normalized.set(text, plain);
        places.push({ surah, ayah, word });
        words.push(plain);
      }

  const starts = new Map<string, number[]>();
  for (let at = 0; at + n <= words.length; at++) {
    const run = words.slice(at, at + n).join(' ');
    const others = starts.get(run);
    if (others) others.push(at);
    else starts.set(run, [at]);
  }

  const pairs: TwinPair[] = [];
  const near = (a: WordPlace, b: WordPlace) => a.surah === b.surah && Math.abs(a.ayah - b.ayah) < minAyahGap;
  for (const found of starts.values()) {
    if (found.length < 2 || found.length > maxPlaces) continue;
    for (const [i, a] of found.entries())
      for (const b of found.slice(i + 1)) {
        const parts = b + n < words.length && words[a + n] !== words[b + n];
        if (parts && !near(places[a], places[b])) pairs.push({ n, home: places[a], other: places[b] });
      }
  }
  return twinIndexFrom(pairs);
}

/** Indexes each pair by both of its places. */
export function twinIndexFrom(pairs: readonly TwinPair[]): TwinIndex {
  const index = new Map<string, TwinPair[]>();
  const file = (pair: TwinPair) => {
    const there = index.get(key(pair.home));
    if (there) there.push(pair);
    else index.set(key(pair.home), [pair]);
  };
  for (const { n, home, other } of pairs) {
    file({ n, home, other });
    file({ n, home: other, other: home });
  }
  return { at: (place) => index.get(key(place)) ?? [] };
}
