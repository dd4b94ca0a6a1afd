import { ayahBody, type TextChoice } from '@/core/quran/page-view';
import { type TajweedRun, tajweedWords } from '@/core/quran/tajweed';
import type { QuranText } from '@/core/quran/text';
import { cueTokens } from '@/core/quran/words';
import type { I18n } from '@/core/text/i18n';
import type { SurahView, VerseAyahView } from './verse-view';

export type VerseWord = {
  text: string;
  /** Its pieces by tajweed rule, when it is coloured. */
  runs?: readonly TajweedRun[];
  /** The word's number in recitations, or 0. */
  cue: number;
};

/** The words of an ayah in the script of the view, and the number that is drawn after them. */
export function verseWords(
  text: QuranText,
  { surah, arabicFont }: Pick<SurahView, 'surah' | 'arabicFont'>,
  verse: VerseAyahView,
  settings: TextChoice,
  i18n: I18n,
): { words: VerseWord[]; mark: string } {
  if (arabicFont !== 'madinah') {
    const { arabic, ayah } = verse;
    const plain = text.ayah('ar', surah, ayah);
    const cues = arabic === plain ? undefined : cueTokens(plain, arabic);
    if (!arabicFont) return { words: verseParts(arabic, cues).tokens, mark: verse.mark };
    return { words: arabic.split(' ').map((word, at) => ({ text: word, cue: cues?.[at] ?? 0 })), mark: '' };
  }
  const { body, tajweed, cueTokens: cues, mark } = ayahBody(text, surah, verse.ayah, settings, i18n);
  const runs = tajweed === null ? [] : tajweedWords(tajweed);
  const words = body.split(' ').map((word, at) => ({ text: word, runs: runs[at], cue: cues[at] ?? 0 }));
  return { words, mark };
}

const QUARTER = /^\u06de(\u00a0|$)/;
const SAJDAH = /\u06e9$/;

/** The words of a plain text, without the signs around them. Recitations count a sign as a word. */
export function verseParts(arabic: string, cues?: readonly number[]): { tokens: VerseWord[]; mark: string } {
  const tokens = arabic.split(' ').map((text, at) => ({ text, cue: cues ? (cues[at] ?? 0) : at + 1 }));
  const last = tokens[tokens.length - 1];
  const parted = last.text.lastIndexOf('\u00a0');
  const mark = parted < 0 ? '' : last.text.slice(parted + 1);
  if (parted >= 0) last.text = last.text.slice(0, parted);
  last.text = last.text.replace(SAJDAH, '');
  if (!last.text) tokens.pop();
  const [first] = tokens;
  if (first) first.text = first.text.replace(QUARTER, '');
  if (first && !first.text) tokens.shift();
  return { tokens, mark };
}
