import type { CostTable } from './costs';
import { normalizedDistance, prefixCost } from './distance';

/** What reciters say before they begin, in the spelling of the sounds: "I seek refuge …" and "In the name of …". */
export const ISTIADHA = 'ءَعُۥۥذُبِللَااهِمِنَششَييطَاانِررَجِۦۦم';
/** Some reciters name God here “the Hearing, the Knowing”. */
const LONG_ISTIADHA = 'ءَعُۥۥذُبِللَااهِسسَمِۦۦعِلعَلِۦۦمِمِنَششَييطَاانِررَجِۦۦم';
export const BASMALA = 'بِسمِللَااهِررَحمَاانِررَحِۦۦۦۦم';

/** How many sounds of a preamble may be missing, and how many too many. */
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
  const refuge = lengthAt(text, LONG_ISTIADHA, table) || lengthAt(text, ISTIADHA, table);
  const name = lengthAt(text.slice(refuge), BASMALA, table);
  return { offset: refuge + name, basmala: name > 0, basmalaOffset: name > 0 ? refuge : 0 };
}

/** The best fitting length of a preamble at the text's start, or 0. */
function lengthAt(text: string, preamble: string, table: CostTable) {
  const expected = table.encode(preamble);
  const heard = table.encode(text.slice(0, preamble.length + ADDED));
  let best = { length: 0, distance: Infinity };
  for (let length = preamble.length - MISSING; length <= heard.length; length++) {
    const distance = normalizedDistance(heard.subarray(0, length), expected, table);
    const closer = off(length, preamble) < off(best.length, preamble);
    if (distance < best.distance || (distance === best.distance && closer)) best = { length, distance };
  }
  return best.distance <= STRIP_DISTANCE ? best.length : 0;
}

const off = (length: number, preamble: string) => Math.abs(length - preamble.length);

/** Whether the text may still be the beginning of a preamble: it is more like one than like the expected text. */
export function preamblePending(text: string, expected: string, table: CostTable): boolean {
  const heard = table.encode(text);
  const cost = (other: string) => prefixCost(heard, table.encode(other), table);
  const isLike = (preamble: string) =>
    text.length <= preamble.length + ADDED &&
    cost(preamble) < Math.min(cost(expected), PENDING_DISTANCE * text.length);
  return !text || [ISTIADHA, LONG_ISTIADHA, BASMALA].some(isLike);
}

export const growingIstiadha = (text: string, table: CostTable) =>
  text.length <= ISTIADHA.length + ADDED &&
  normalizedDistance(table.encode(text), table.encode(ISTIADHA.slice(0, text.length)), table) <=
    GROWING_DISTANCE;
