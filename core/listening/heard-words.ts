import { costTable, INSERT_DELETE_COST } from '@/recognition/quran/costs';

// Compares the words that were heard with those of the ayah.

const MARKS = /[\u0610-\u061a\u064b-\u065f\u0670\u06d6-\u06ed\u0640\u200e\u200f\s]/g;

/** The bare letters of a word: no vowels, signs or blanks. */
export const letters = (text: string) => text.replace(MARKS, '');

/**
 * Counts the heard words of a shown ayah. `heard` are the recogniser's words, heard up to `wordIndex`. The two split
 * ayahs differently, so a shown word counts once the middle of its letters was heard.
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

/** The shown word that the reciter must say next, which may be the first of the next ayah. */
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

const LONGEST_HELD = 6;
/** Shortens held vowels and nasals: their length doesn't tell words apart. */
const short = (sounds: string) => sounds.replace(/(.)\1+/gu, '$1');

/** The end of a passage is recognised by this many sounds, within this many that were heard last. */
const ENDING = { length: 12, within: 60 };
/** How many of its last sounds may be missing, and how many more misheard. */
const FADED = 2;
const DOUBT = 1;
/**
 * How much may be misheard: of the end of a passage, of all of it, and of what was heard last. In short ayahs a few
 * sounds weigh more.
 */
const MISHEARD = { end: 0.4, all: { share: 0.45, sounds: 2 }, last: { share: 0.3, sounds: 1 } };
/** A word was left out if the sounds fit this much better without it: by at least these, and most of its own. */
const LEFT_OUT = { sounds: 3.5, share: 0.75 };
/** With more words than this, trying each one takes too long. */
const TRIED_WORDS = 30;
/** Another ayah was said if it matches the heard sounds this much better. */
const CLEARER = 2;

/** Whether the last of these words were heard just now. Where an ayah repeats its ending, the best match counts. */
export function isEnding(heard: string, words: readonly string[]): boolean {
  const text = short(words.join(''));
  const last = short(heard.slice(-ENDING.within)).slice(-Math.min(ENDING.length, text.length));
  const costs = fitCosts(last, text);
  const atEnd = Math.min(...costs.subarray(-1 - FADED));
  const enough = last.length >= Math.min(ENDING.length, text.length) / 2;
  return enough && atEnd <= MISHEARD.end * last.length && atEnd <= Math.min(...costs) + DOUBT;
}

/** Whether the heard sounds may be some of these words. */
export function belongs(heard: string, words: readonly string[]): boolean {
  const said = short(heard);
  return fitCost(said, short(words.join(''))) <= MISHEARD.last.share * said.length + MISHEARD.last.sounds;
}

/** Whether all of these words were said, as far as the sounds show. */
export function wereAllSaid(heard: string, words: readonly string[]): boolean {
  if (words.length > TRIED_WORDS) return true;
  const asked = short(words.join(''));
  const last = short(heard.slice(-LONGEST_HELD * 2 * asked.length)).slice(-1.5 * asked.length);
  const whole = fitCost(asked, last);
  return words.every((word, at) => {
    const gain = whole - fitCost(short(words.toSpliced(at, 1).join('')), last);
    return gain < Math.max(LEFT_OUT.sounds, LEFT_OUT.share * short(word).length);
  });
}

/** Whether exactly these words were heard last: not only half of them, and not one of the ayahs `beside` them. */
export function wereSaid(heard: string, words: readonly string[], beside: readonly string[] = []): boolean {
  const asked = short(words.join(''));
  const around = short(heard.slice(-LONGEST_HELD * 2 * asked.length)).slice(-2 * asked.length);
  const last = around.slice(-1.1 * asked.length);
  const fits = (one: string, other: string, { share, sounds }: typeof MISHEARD.all) =>
    fitCost(one, other) <= share * one.length + sounds;
  if (!fits(asked, around, MISHEARD.all) || !fits(last, asked, MISHEARD.last)) return false;
  const cost = (text: string) => fitCost(text, around) + fitCost(last, text);
  const own = cost(asked);
  return beside.every((other) => cost(short(other)) > own - CLEARER);
}

/** The least cost of matching all heard sounds with some stretch of the expected ones. */
export const fitCost = (heard: string, expected: string) => Math.min(...fitCosts(heard, expected));

/** Returns that cost for each place where the stretch may end. */
function fitCosts(heard: string, expected: string): Float64Array {
  const table = costTable();
  const asked = table.encode(expected);
  const { length } = asked;
  const edit = INSERT_DELETE_COST; // a local constant is faster on a phone's script engine
  const row = new Float64Array(length + 1);
  for (const [i, id] of table.encode(heard).entries()) {
    const costs = table.matrix.subarray(id * table.size, (id + 1) * table.size);
    let before = row[0];
    let cell = (i + 1) * edit;
    row[0] = cell;
    for (let j = 0; j < length; j++) {
      const swapped = before + costs[asked[j]];
      before = row[j + 1];
      cell = Math.min(swapped, before + edit, cell + edit);
      row[j + 1] = cell;
    }
  }
  return row;
}
