import type { QuranText } from './text';
import { bareAyah, cutEndMark, isWord } from './words';

// Shows an ayah in the Madinah script where words are counted by the plain text: finds the Madinah word for each plain
// one.

/**
 * Returns one text for each piece of the plain ayah: its Madinah word; two words if the plain text writes them as one;
 * "" for the second half of a word that the plain text splits, and for pause signs, which the Madinah words contain.
 * Null if the texts don't match.
 */
export function mushafTokens(plain: string, madinah: string): string[] | null {
  const pieces = plain.split(' ').filter((piece) => piece !== '');
  const words = bareAyah(cutEndMark(madinah).body).split(' ').filter(isWord);
  const even = pieces.filter(isWord).length === words.length;
  const tokens: string[] = [];
  let next = 0;
  while (tokens.length < pieces.length) {
    const piece = pieces[tokens.length];
    if (!isWord(piece)) tokens.push(SIGNS.includes(piece) ? piece : '');
    else if (even) tokens.push(words[next++]);
    else if (next === words.length) return null;
    else {
      const [way, taken] = pairing(piece, pieces[tokens.length + 1], words[next], words[next + 1]);
      tokens.push(words.slice(next, next + taken).join(' '));
      if (way === 'join') tokens.push('');
      next += taken;
    }
  }
  return next === words.length ? tokens : null;
}

/** The number at the end of an ayah, as the mushaf writes it; "" while the Madinah text isn't there. */
export const mushafMark = (text: QuranText, surah: number, ayah: number) =>
  cutEndMark(text.ayah('ar-madinah', surah, ayah)).mark;

const SIGNS = ['\u06de', '\u06e9'];
const NO_LETTERS = /[^\u0621-\u063f\u0641-\u064a\u0671-\u06d3]/g;
const letters = (word: string) => word.replace(NO_LETTERS, '').length;

/** Whether a plain word is one Madinah word, two, or half of one. Picks what fits the number of letters best. */
function pairing(
  piece: string,
  after: string | undefined,
  word: string,
  wordAfter: string | undefined,
): ['one' | 'split' | 'join', taken: number] {
  const left = letters(piece) - letters(word);
  const one = Math.abs(left);
  const split = wordAfter === undefined ? Infinity : Math.abs(left - letters(wordAfter));
  const join = after === undefined || !isWord(after) ? Infinity : Math.abs(left + letters(after));
  if (one <= split && one <= join) return ['one', 1];
  return split < join ? ['split', 2] : ['join', 1];
}
