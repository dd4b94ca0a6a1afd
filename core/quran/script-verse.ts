import { mushafMark, mushafTokens } from './align';
import type { VerseRange } from './reference';
import type { QuranText } from './text';
import { cueTokens } from './words';

// Shows a few ayahs in the script of the mushaf, on cards, in widgets and in lessons. The words are split as
// recitations count them. Everything here returns at once, so it is null while texts load.

/** Ayahs of one surah with their plain text, one each. */
export type PlainVerse = VerseRange & { arabic: readonly string[] };

export type Script = 'madinah' | 'indopak';

export type ScriptVerseAyah = {
  tokens: string[];
  mark: string;
  /** Whether the tokens are split as recitations count the words. */
  atCues: boolean;
};

type HeardWord = { ayah: number; word: number };

export type ScriptVerse = {
  script: Script;
  ayahs: ScriptVerseAyah[];
  tokens: string[];
  /** The index in `tokens` of the word with this number in recitations, or -1. */
  index(ayah: number, word: number): number;
  /**
   * Whether a token is highlighted with the playing word. If this script counts the words of an ayah differently, all
   * of them are.
   */
  isLit(token: number, heard: HeardWord): boolean;
};

/** The script of cards and widgets. */
export const CARD_SCRIPT: Script = 'madinah';
export const SCRIPT_LAYER: Record<Script, string> = { madinah: 'ar-madinah', indopak: 'ar-indopak' };
/** A token that starts with this space is drawn close to the one before it. */
export const TIED = '\u00a0';

export function scriptVerse(text: QuranText, verse: PlainVerse, script = CARD_SCRIPT): ScriptVerse | null {
  if (!hasOrLoads(text, SCRIPT_LAYER[script])) return null;
  const ayahs: ScriptVerseAyah[] = [];
  const tokens: string[] = [];
  /** The number of the word that each token is, or 0 for an ayah's number. Null matches any word of the ayah. */
  const places: { ayah: number; word: number | null }[] = [];
  for (let ayah = verse.from; ayah <= verse.to; ayah++) {
    const read = script === 'madinah' ? madinahAyah(text, verse, ayah) : indopakAyah(text, verse, ayah);
    if (!read) return null;
    const { cues, ...own } = read;
    const isCounted = cues.some((cue) => cue > 0);
    tokens.push(...own.tokens);
    places.push(...cues.map((cue) => ({ ayah, word: isCounted ? cue : null })));
    if (own.mark) tokens.push(TIED + own.mark);
    if (own.mark) places.push({ ayah, word: 0 });
    ayahs.push(own);
  }
  const index = (ayah: number, word: number) =>
    places.findIndex((place) => place.ayah === ayah && place.word === word);
  const isLit = (token: number, { ayah, word }: HeardWord) => {
    const place = places[token];
    return place.ayah === ayah && (place.word === null || place.word === word);
  };
  return { script, ayahs, tokens, index, isLit };
}

/** Whether the mushaf's text is loaded. If not, starts to load it. */
export const withMushaf = (text: QuranText) => hasOrLoads(text, SCRIPT_LAYER.madinah);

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

function hasOrLoads(text: QuranText, layer: string): boolean {
  if (!text.has(layer)) text.ensure([layer]);
  return text.has(layer);
}

function madinahAyah(text: QuranText, { surah, from, arabic }: PlainVerse, ayah: number) {
  const { tokens, own } = mushafAyah(text, surah, ayah, words(arabic[ayah - from] ?? ''));
  const cues = tokens.map((_, at) => at + 1);
  return own ? { tokens, mark: mushafNumber(text, surah, ayah), atCues: true, cues } : null;
}

/** The last word of each text in this script is its number. */
function indopakAyah(text: QuranText, { surah, from, arabic }: PlainVerse, ayah: number) {
  const tokens = words(text.ayah(SCRIPT_LAYER.indopak, surah, ayah));
  const mark = tokens.pop();
  if (!mark) return null;
  return { tokens, mark, atCues: false, cues: cueTokens(arabic[ayah - from] ?? '', tokens.join(' ')) };
}

const words = (text: string) => text.split(' ').filter((word) => word !== '');
