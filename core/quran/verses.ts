import { DAY_MS } from '@/core/numbers';
import type { VerseRange } from './reference';

// The verses from which the ayah of the day comes, by their themes, and a few for Ramadan and Friday.

/** The themes, in the order in which they are offered. */
export const QURAN_COLLECTIONS = [
  'gratitude',
  'patience',
  'hope',
  'family',
  'prayer',
  'mercy',
  'reliance',
  'character',
  'remembrance',
  'supplication',
  'tawhid',
] as const;
export type QuranCollection = (typeof QURAN_COLLECTIONS)[number];

export type CuratedVerse = VerseRange & {
  /** "2:183" or "97:1-5". */
  ref: string;
  theme: QuranCollection | 'fasting' | 'jumuah' | 'salawat';
  tags: readonly ('ayah' | 'ramadan' | 'jumuah')[];
  /** One text for each ayah. */
  arabic: readonly string[];
  translation: readonly string[];
};

/** Their order decides which verse falls on which day. */
export const curatedVerses = (): readonly CuratedVerse[] => require('../../data/built/verses.json');

export function collectionVerses(
  verses: readonly CuratedVerse[],
  theme: CuratedVerse['theme'] | 'all',
): CuratedVerse[] {
  return verses.filter((verse) => verse.tags.includes('ayah') && (theme === 'all' || verse.theme === theme));
}

/** How many verses each collection has; those without any are left out. */
export function collectionSizes(verses: readonly CuratedVerse[]) {
  const sizes = (['all', ...QURAN_COLLECTIONS] as const).map((id) => ({
    id,
    count: collectionVerses(verses, id).length,
  }));
  return sizes.filter(({ id, count }) => id === 'all' || count > 0);
}

/** Everybody who has chosen the same theme sees the same verse on a day. `date` is the day at the user's place. */
export function ayahOfTheDay(
  verses: readonly CuratedVerse[],
  date: Date,
  ramadan = false,
  theme: CuratedVerse['theme'] | 'all' = 'all',
): CuratedVerse | null {
  const candidates = [
    ramadan && theme === 'all' ? verses.filter(({ tags }) => tags.includes('ramadan')) : [],
    collectionVerses(verses, theme),
    collectionVerses(verses, 'all'),
  ].find((list) => list.length > 0);
  const day = Math.floor(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY_MS);
  return candidates?.[day % candidates.length] ?? null;
}
