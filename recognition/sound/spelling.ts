import { BLANK_ID, TOKENS } from './tokens';

const ids = new Map(TOKENS.slice(0, BLANK_ID).map((token, id) => [token, id]));
const LONGEST = Math.max(...[...ids.keys()].map((token) => token.length));

/** Splits a text of sounds into the model's classes, each as long as possible. Null if a character fits none. */
export const encodePhonemes = (phonemes: string) => encodePhonemeSpan(phonemes, 0, phonemes.length);

/** Returns only the classes that reach into a stretch of the text. A class may belong to two words. */
export function encodePhonemeSpan(phonemes: string, from: number, to: number): number[] | null {
  const found: number[] = [];
  for (let at = 0; at < phonemes.length; ) {
    let length = Math.min(LONGEST, phonemes.length - at);
    while (length > 0 && !ids.has(phonemes.slice(at, at + length))) length--;
    const id = ids.get(phonemes.slice(at, at + length));
    if (id === undefined) return null;
    if (at < to && at + length > from) found.push(id);
    at += length;
  }
  return found;
}
