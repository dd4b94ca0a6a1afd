import type { WordPlace } from '@/recognition/quran/places';
import { key } from './twin-tracker';

// Many passages begin with the words of another and then go on differently. A reciter may slide from one
// into the other, and the recogniser then keeps searching in the first.

/** The same `n` words stand at both places, and other words follow them. */
export type TwinPair = { n: number; home: WordPlace; other: WordPlace };

export type TwinIndex = { at(place: WordPlace): readonly TwinPair[] };

/** All twins of the Quran, as `npm run data` found them. */
export function buildTwinIndex(): TwinIndex {
  const { n, pairs }: { n: number; pairs: number[][] } = require('../../data/built/twins.json');
  const place = ([surah, ayah, word]: number[]): WordPlace => ({ surah, ayah, word });
  return twinIndexFrom(pairs.map((pair) => ({ n, home: place(pair), other: place(pair.slice(3)) })));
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
