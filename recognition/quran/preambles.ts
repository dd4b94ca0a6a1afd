import { type CostTable, UNIT } from './costs';
import { normalizedDistance, prefixCost, prefixCosts } from './distance';

/** What reciters say before they begin, in the spelling of the sounds: "I seek refuge …" and "In the name of …". */
export const ISTIADHA = 'ءَعُۥۥذُبِللَااهِمِنَششَييطَاانِررَجِۦۦم';
/** Some reciters name God here “the Hearing, the Knowing”. */
const LONG_ISTIADHA = 'ءَعُۥۥذُبِللَااهِسسَمِۦۦعِلعَلِۦۦمِمِنَششَييطَاانِررَجِۦۦم';
export const BASMALA = 'بِسمِللَااهِررَحمَاانِررَحِۦۦۦۦم';
const PREAMBLES = [ISTIADHA, LONG_ISTIADHA, BASMALA];

/** What many say after they have ended: "God the Almighty has spoken the truth". */
const CLOSING = 'صَدَقَللَااهُلعَظِۦۦۦۦم';

/** How many sounds of these may be missing, and how many too many. */
const MISSING = 10;
const ADDED = 4;
const STRIP_DISTANCE = 0.3;
const GROWING_DISTANCE = 0.35;
/** Other texts are further from a preamble than this. */
const PENDING_DISTANCE = 0.5;

export type PreambleStrip = {
  /** How much of the text is preamble. */
  readonly offset: number;
  readonly basmala: boolean;
  readonly basmalaOffset: number;
};

/** How much of a heard text's start is preamble: either, both in their order, or none. */
export function stripPreambles(text: string, table: CostTable): PreambleStrip {
  const start = table.encode(text.slice(0, ISTIADHA.length));
  const cost = (preamble: string) => prefixCost(start, table.encode(preamble), table);
  const istiadha = lengthAt(text, cost(LONG_ISTIADHA) < cost(ISTIADHA) ? LONG_ISTIADHA : ISTIADHA, table);
  const basmala = lengthAt(text.slice(istiadha), BASMALA, table);
  return { offset: istiadha + basmala, basmala: basmala > 0, basmalaOffset: basmala > 0 ? istiadha : 0 };
}

/** How much was said before a recitation. The Quran's first ayah is itself a basmala, which is no preamble then. */
export function preambleLength(text: string, opensQuran: boolean, table: CostTable) {
  const { offset, basmala, basmalaOffset } = stripPreambles(text, table);
  return opensQuran && basmala ? basmalaOffset : offset;
}

/** Takes off what many say at the end. Some ayahs end alike. */
export const withoutClosing = (text: string, table: CostTable) =>
  text.slice(0, text.length - lengthAtEnd(text, CLOSING, table));

/** The most sounds that a preamble takes. */
export const LONGEST_PREAMBLE = LONG_ISTIADHA.length + ADDED;

export const endsWithPreamble = (text: string, table: CostTable) =>
  PREAMBLES.some((preamble) => lengthAtEnd(text, preamble, table) > 0);

const lengthAtEnd = (text: string, phrase: string, table: CostTable) =>
  lengthAt(reversed(text.slice(-phrase.length - ADDED)), reversed(phrase), table);

const reversed = (text: string) => [...text].reverse().join('');

/** How much of the text's start is this phrase, or 0. */
function lengthAt(text: string, phrase: string, table: CostTable) {
  const heard = table.encode(text.slice(0, phrase.length + ADDED));
  const costs = prefixCosts(table.encode(phrase), heard, table);
  let best = { length: 0, distance: Infinity };
  for (let length = phrase.length - MISSING; length <= heard.length; length++) {
    const distance = costs[length] / UNIT / Math.max(length, phrase.length);
    if (distance < best.distance) best = { length, distance };
  }
  return best.distance <= STRIP_DISTANCE ? best.length : 0;
}

/** Whether the text may still be the beginning of a preamble: it is more like one than like the expected text. */
export function preamblePending(text: string, expected: string, table: CostTable): boolean {
  const heard = table.encode(text);
  const cost = (other: string) => prefixCost(heard, table.encode(other), table);
  const isLike = (preamble: string) =>
    text.length <= preamble.length + ADDED &&
    cost(preamble) < Math.min(cost(expected), PENDING_DISTANCE * text.length);
  return !text || PREAMBLES.some(isLike);
}

export const growingIstiadha = (text: string, table: CostTable) =>
  [ISTIADHA, LONG_ISTIADHA].some(
    (one) =>
      text.length <= one.length + ADDED &&
      normalizedDistance(table.encode(text), table.encode(one.slice(0, text.length)), table) <=
        GROWING_DISTANCE,
  );
