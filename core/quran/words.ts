// How an ayah falls into words. A text is cut at single spaces and never tidied: no-break spaces belong to its words.
// Recitations count the pieces of the plain text "ar", its signs included: these are the cue numbers.

const WORD = /[\u0620-\u064a\u0671-\u06d3]|^\u200f[\ue000-\uf8ff]/;

/** Whether a piece of a text is a word: not a sign standing alone, nor an ayah's number. */
export const isWord = (piece: string) => WORD.test(piece);

/** The cue number of each piece of a shown text, 0 for those that aren't recited or when the texts don't match. */
export function cueTokens(plain: string, shown: string): number[] {
  const cues = plain.split(' ').flatMap((piece, at) => (isWord(piece) ? [at + 1] : []));
  let words = 0;
  const tokens = shown.split(' ').map((piece) => (isWord(piece) ? (cues[words++] ?? 0) : 0));
  return words === cues.length ? tokens : tokens.map(() => 0);
}

/** An ayah of the Madinah text without its number, and the number. */
export function cutEndMark(text: string): { body: string; mark: string } {
  const [end = '', mark = ''] = /[ \u00a0]([\u0660-\u0669]+)$/.exec(text) ?? [];
  return { body: text.slice(0, text.length - end.length), mark };
}

/** The number at the end of an ayah, in any digits. */
const NUMBER = /[ \u00a0]([^ \u00a0\u0620-\u064a\u0671-\u06d3]+)$/;

/** With the number on the line of the word before it. */
export const withNumberTied = (text: string) => text.replace(NUMBER, '\u00a0$1');

export const withoutNumber = (text: string) => text.replace(NUMBER, '');

/** An ayah without the signs of a quarter and of a prostration, which the reader draws itself. */
export const bareAyah = (text: string) =>
  text.replace(/^\u06de[ \u00a0]?/, '').replace(/[ \u00a0]?\u06e9$/, '');

/** A whole number in the digits of the mushaf. */
export const arabicNumber = (n: number) =>
  String(Math.trunc(n)).replace(/\d/g, (digit) => String.fromCharCode(0x660 + Number(digit)));

/** The end of an ayah in texts without numbers of their own. */
export const ayahMark = (ayah: number) => `\ufd3f${arabicNumber(ayah)}\ufd3e`;
