import type { HeardChar } from '../sound/decoder';
import { SHORT_VOWELS } from '../sound/tokens';

/** Each tanween with the vowel that it adds an n to. */
const TANWEEN = [
  ['\u064b', SHORT_VOWELS[0]],
  ['\u064c', SHORT_VOWELS[1]],
  ['\u064d', SHORT_VOWELS[2]],
] as const;
const FATHATAN = '\u064b';
const TEH_MARBUTA = 'ة';
/** What a tanween's n may have become before the next word. */
const NASAL_TAIL = /([نںم\u06feو\u06e5ي\u06e6لر])\1*$/;
const LONG_A = 'اا';

/** Returns how a word sounds when the reciter stops at it, or null if it sounds the same. */
export function pausalPhonemes(phonemes: string, plain: string, ayahFinal: boolean): string | null {
  if (ayahFinal || phonemes.length < 2) return null;
  const tanween = TANWEEN.find(([mark]) => plain.includes(mark));
  if (!tanween) return endsInVowel(phonemes) ? phonemes.slice(0, -1) : null;
  const [mark, vowel] = tanween;
  const rest = phonemes.replace(NASAL_TAIL, '');
  if (!rest.endsWith(vowel)) return null;
  const stopped =
    mark === FATHATAN && !plain.includes(TEH_MARBUTA) ? rest + LONG_A : rest.slice(0, -vowel.length);
  return stopped && stopped !== phonemes ? stopped : null;
}

const endsInVowel = (phonemes: string) => SHORT_VOWELS.some((vowel) => phonemes.endsWith(vowel));

/** How far past a word's end its pause may begin. */
const REACH = 4;

/** Where the reciter paused inside a word's heard stretch or right after it, or -1. */
export function stopBoundary(heard: readonly HeardChar[], from: number, to: number, settleFrames: number) {
  for (let i = from + 1; i <= Math.min(heard.length, to + REACH); i++)
    if (i === heard.length || heard[i].frame - heard[i - 1].frame >= settleFrames) return i;
  return -1;
}
