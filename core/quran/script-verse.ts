import { mushafMark, mushafTokens } from './align';
import type { VerseRange } from './reference';
import type { QuranText } from './text';

// A few ayahs in the script of the mushaf, for cards, widgets and lessons: words that stand at the places by which
// recitations count them, and the number at the end of each ayah. Answers in the same call, so null while texts load.

/** Ayahs of one surah with their plain text, one each. */
export type PlainVerse = VerseRange & { arabic: readonly string[] };

export type Script = 'madinah' | 'indopak';

export type ScriptVerseAyah = {
  tokens: string[];
  mark: string;
  /** Whether the tokens stand at the places that recitations count. */
  atCues: boolean;
};

export type ScriptVerse = {
  script: Script;
  ayahs: ScriptVerseAyah[];
  tokens: string[];
  /** The place in `tokens` of the word that a recitation calls by this number, or -1. */
  index(ayah: number, word: number): number;
};

/** The script of cards and widgets. */
export const CARD_SCRIPT: Script = 'madinah';
export const SCRIPT_LAYER: Record<Script, string> = { madinah: 'ar-madinah', indopak: 'ar-indopak' };
/** A token that begins with this space stands close to the one before it. */
export const TIED = '\u00a0';

export function scriptVerse(text: QuranText, verse: PlainVerse, script = CARD_SCRIPT): ScriptVerse | null {
  if (!held(text, SCRIPT_LAYER[script])) return null;
  const ayahs: ScriptVerseAyah[] = [];
  const tokens: string[] = [];
  const starts: number[] = [];
  for (let ayah = verse.from; ayah <= verse.to; ayah++) {
    const read = script === 'madinah' ? madinahAyah(text, verse, ayah) : indopakAyah(text, verse.surah, ayah);
    if (!read) return null;
    starts.push(read.atCues ? tokens.length : -1);
    tokens.push(...read.tokens);
    if (read.mark) tokens.push(TIED + read.mark);
    ayahs.push(read);
  }
  const index = (ayah: number, word: number) => {
    const start = starts[ayah - verse.from] ?? -1;
    return start < 0 ? -1 : start + word - 1;
  };
  return { script, ayahs, tokens, index };
}

export const mushafVerse = (text: QuranText, verse: PlainVerse) => scriptVerse(text, verse, 'madinah');

/** Whether the mushaf's text is there; it is asked for when it isn't. */
export const withMushaf = (text: QuranText) => held(text, SCRIPT_LAYER.madinah);

/** The plain words of an ayah in the mushaf's spelling; `own` is false when they stay as they were. */
export function mushafAyah(text: QuranText, surah: number, ayah: number, plain: readonly string[]) {
  const madinah = plain.length > 0 && withMushaf(text) ? text.ayah(SCRIPT_LAYER.madinah, surah, ayah) : '';
  const tokens = madinah ? mushafTokens(plain.join(' '), madinah) : null;
  return tokens?.length === plain.length ? { tokens, own: true } : { tokens: [...plain], own: false };
}

export const mushafNumber = mushafMark;

type TokenPiece = { i: number; text: string };

/** The tokens that are drawn, each with its place and with the space before it. */
export function tokenPieces(tokens: readonly string[], from = 0, to = tokens.length): TokenPiece[] {
  const pieces: TokenPiece[] = [];
  for (let i = from; i < Math.min(to, tokens.length); i++) {
    const token = tokens[i];
    if (token) pieces.push({ i, text: pieces.length === 0 || token.startsWith(TIED) ? token : ` ${token}` });
  }
  return pieces;
}

export const tokenText = (tokens: readonly string[]) =>
  tokenPieces(tokens)
    .map((piece) => piece.text)
    .join('');

function held(text: QuranText, layer: string): boolean {
  if (!text.has(layer)) text.ensure([layer]);
  return text.has(layer);
}

function madinahAyah(text: QuranText, { surah, from, arabic }: PlainVerse, ayah: number) {
  const { tokens, own } = mushafAyah(text, surah, ayah, words(arabic[ayah - from] ?? ''));
  return own ? { tokens, mark: mushafNumber(text, surah, ayah), atCues: true } : null;
}

/** The last word of each text in this script is its number. */
function indopakAyah(text: QuranText, surah: number, ayah: number) {
  const tokens = words(text.ayah(SCRIPT_LAYER.indopak, surah, ayah));
  const number = tokens.pop();
  return number ? { tokens: [...tokens, TIED + number], mark: '', atCues: false } : null;
}

const words = (text: string) => text.split(' ').filter((word) => word !== '');
