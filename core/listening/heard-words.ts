import { charCost, INSERT_DELETE_COST } from '@/recognition/quran/costs';

const MARKS = /[\u0610-\u061a\u064b-\u065f\u0670\u06d6-\u06ed\u0640\u200e\u200f\s]/g;

/** The bare letters of a word: no vowels, signs or blanks. */
export const letters = (text: string) => text.replace(MARKS, '');

/**
 * How many words of a shown ayah are covered when the recogniser has heard its own words up to `wordIndex`. The two
 * cut ayahs differently, so a shown word counts once the middle of its letters was heard.
 */
export function heardTokens(heard: readonly string[], shown: readonly string[], wordIndex: number): number {
  if (heard.length === 0 || shown.length === 0) return 0;
  const last = Math.max(0, Math.min(wordIndex, heard.length - 1));
  const lengths = heard.map((word) => letters(word).length);
  const all = sum(lengths);
  if (all === 0) return Math.round(((last + 1) / heard.length) * shown.length);
  const shownLengths = shown.map((word) => letters(word).length);
  const target = (sum(lengths.slice(0, last + 1)) / all) * (sum(shownLengths) || 1);
  let before = 0;
  for (const [at, length] of shownLengths.entries()) {
    if (before + length / 2 > target) return at;
    before += length;
  }
  return shown.length;
}

/**
 * The shown word at which something happened: the one after the last that was heard, -1 being none. The recogniser
 * doesn't count the signs between the words.
 */
export const wordAfter = (shown: readonly string[], word: number) =>
  word < 0 ? 0 : Math.min(heardTokens(shown.filter(letters), shown, word), shown.length - 1);

/** The shown word with which a reciter goes on: after an ayah's last word the next ayah begins. */
export function wordAhead(
  { ayah, word }: { ayah: number; word: number },
  heard: readonly string[],
  to: number,
  wordsOf: (ayah: number) => readonly string[],
): { ayah: number; word: number } {
  const shown = wordsOf(ayah);
  const at = heardTokens(heard, shown, word);
  const over = at > 0 && at === shown.length && ayah < to;
  return over ? { ayah: ayah + 1, word: 0 } : { ayah, word: at };
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, each) => total + each, 0);

/** How long a vowel is held, or a nasal, tells nothing of the words. */
const short = (sounds: string) => sounds.replace(/(.)\1+/gu, '$1');

/** The sounds by which the end of a passage is known, those that may follow, and where to look for them. */
const ENDING = { length: 10, after: 3, within: 60 };
/**
 * What may be misheard: of the end of a passage, of all of it, and of what was heard last. In short ayahs a few sounds
 * weigh more.
 */
const MISHEARD = { end: 0.4, all: { share: 0.45, sounds: 2 }, last: { share: 0.3, sounds: 1 } };

/** Whether the last of these words were heard just now. */
export function isEnding(heard: string, words: readonly string[]): boolean {
  const end = short(words.join('')).slice(-ENDING.length);
  const last = short(heard.slice(-ENDING.within)).slice(-end.length - ENDING.after);
  return end !== '' && fitCost(end, last) <= MISHEARD.end * end.length;
}

/** Whether these words, and no others, were heard last. */
export function wereSaid(heard: string, words: readonly string[]): boolean {
  const asked = short(words.join(''));
  const around = short(heard).slice(-2 * asked.length);
  const last = around.slice(-1.1 * asked.length);
  const fits = (one: string, other: string, { share, sounds }: typeof MISHEARD.all) =>
    fitCost(one, other) <= share * one.length + sounds;
  return fits(asked, around, MISHEARD.all) && fits(last, asked, MISHEARD.last);
}

const BLOCK = 0x600;
let costs: Float32Array | undefined;

/** The cheapest way to find all heard sounds in some stretch of the expected ones. */
export function fitCost(heard: string, expected: string): number {
  if (expected === '') return heard.length * INSERT_DELETE_COST;
  let before = new Float64Array(expected.length + 1);
  let row = new Float64Array(expected.length + 1);
  for (let i = 0; i < heard.length; i++) {
    row[0] = (i + 1) * INSERT_DELETE_COST;
    for (let j = 0; j < expected.length; j++) {
      const swapped = before[j] + cost(heard.charCodeAt(i), expected.charCodeAt(j));
      row[j + 1] = Math.min(swapped, before[j + 1] + INSERT_DELETE_COST, row[j] + INSERT_DELETE_COST);
    }
    [before, row] = [row, before];
  }
  return heard === '' ? 0 : Math.min(...before);
}

function cost(a: number, b: number): number {
  const [row, column] = [a - BLOCK, b - BLOCK];
  const inBlock = row >= 0 && row < 256 && column >= 0 && column < 256;
  if (!inBlock) return charCost(String.fromCharCode(a), String.fromCharCode(b));
  costs ??= Float32Array.from({ length: 65_536 }, (_, at) =>
    charCost(String.fromCharCode(BLOCK + (at >> 8)), String.fromCharCode(BLOCK + (at & 255))),
  );
  return costs[(row << 8) | column];
}
