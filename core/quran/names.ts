// Matches names of surahs and juz as people type them: with or without the article, in any spelling of the Arabic
// sounds, with a slip or two. Names are compared by four keys, from the typed letters to the bare sounds.

export type NameKeys = {
  /** Small letters, without marks, blanks and hyphens. */
  plain: string;
  /** The same without the article. */
  bare: string;
  /** The sounds of `bare`, and of the whole name. */
  key: string;
  full: string;
};

export function named(name: string): NameKeys {
  const bare = foldName(name.replace(ARTICLE, ''));
  return { plain: foldName(name), bare, key: soundKey(bare), full: soundKey(name) };
}

/** Before an apostrophe it is none: "An'am". */
const ARTICLE = /^(?:al|an|ar|as|ash|at|ath|ad|adh|az)[-\s]+(?=\S)/i;

/** Arabic keeps its letters alone, with the plain alef for all its forms. */
export const foldName = (text: string) =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f\u0640\u064b-\u0655\u0670\u06d6-\u06ed'’`\s-]/g, '')
    .replaceAll('\u0671', '\u0627');

/** One spelling for all spellings of a sound, in this order. The car's player reads them, too. */
export const SOUNDS: readonly [RegExp, string][] = [
  [/[^a-z]/g, ''],
  [/kh|ck|q|c/g, 'k'],
  [/gh/g, 'g'],
  [/dh|z/g, 'd'],
  [/th/g, 't'],
  [/sh/g, 's'],
  [/ph/g, 'f'],
  [/ou|oo|o/g, 'u'],
  [/ee|ie|ei|e|y/g, 'i'],
  [/w/g, 'u'],
  [/(.)\1+/g, '$1'],
  [/(?<=[aiu])h$/, ''],
  [/(.)\1+/g, '$1'],
];

/** "Al-Faatiha", "fatihah" and "faateha" sound alike. */
export const soundKey = (name: string) =>
  SOUNDS.reduce((key, [spelling, sound]) => key.replace(spelling, sound), foldName(name));

/** The edit distance of two names, or `bound` + 1 if it is larger. */
export function slips(a: string, b: string, bound: number): number {
  if (Math.abs(a.length - b.length) > bound) return bound + 1;
  let last = Array.from({ length: b.length + 1 }, (_, at) => at);
  for (let i = 1; i <= a.length; i++) {
    const row = [i];
    for (let j = 1; j <= b.length; j++)
      row[j] = Math.min(last[j] + 1, row[j - 1] + 1, last[j - 1] + (a[i - 1] === b[j - 1] ? 0 : 1));
    if (Math.min(...row) > bound) return bound + 1;
    last = row;
  }
  return Math.min(last[b.length], bound + 1);
}

/** How well a name matches the typed text, from 0.5 (the same) to 6 (two slips). 0 is no match. */
export function nameTier(typed: NameKeys, name: NameKeys): number {
  const { plain, bare, key, full } = typed;
  if (!plain) return 0;
  if (name.bare === bare || name.plain === plain || (key && (name.key === key || name.full === full)))
    return 0.5;
  if (name.bare.startsWith(bare) || name.plain.startsWith(plain)) return 1;
  if (bare.length >= 3 && name.plain.includes(bare)) return 2;
  if (key.length < 2) return 0;
  if (name.key.startsWith(key) || name.full.startsWith(full)) return 3;
  if (key.length >= 3 && name.key.includes(key)) return 4;
  return key.length < 4 ? 0 : slippedTier(key, name.key);
}

/** The typed text may be only the beginning of the name. */
function slippedTier(key: string, name: string): number {
  const bound = key.length < 7 ? 1 : 2;
  const beginnings = [-1, 0, 1].map((more) => name.slice(0, key.length + more));
  const least = Math.min(...beginnings.map((beginning) => slips(key, beginning, bound)));
  return least > bound ? 0 : 4 + least;
}

/** The numbers of the best matches: those with slips only where nothing matches without. */
export function bestMatches(found: readonly { number: number; tier: number }[]): number[] {
  const matches = found.filter(({ tier }) => tier > 0);
  const band = [4, 5, Infinity].find((end) => matches.some(({ tier }) => tier < end)) ?? 0;
  return matches
    .filter(({ tier }) => tier < band)
    .sort((a, b) => a.tier - b.tier || a.number - b.number)
    .map(({ number }) => number);
}
