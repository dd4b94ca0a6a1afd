import type { CostTable } from './costs';
import { normalizedDistance } from './distance';

/** What reciters say before they begin, in the spelling of the sounds: "I seek refuge …" and "In the name of …". */
export const ISTIADHA = 'ءَعُۥۥذُبِللَااهِمِنَششَييطَاانِررَجِۦۦم';
export const BASMALA = 'بِسمِللَااهِررَحمَاانِررَحِۦۦۦۦم';

const TOLERANCE = 4;
const STRIP_DISTANCE = 0.3;
const PENDING_DISTANCE = 0.35;

export type PreambleStrip = {
  /** How much of the text is preamble. */
  readonly offset: number;
  readonly basmala: boolean;
  readonly basmalaOffset: number;
};

/** How much of a heard text's start is preamble: either, both in their order, or none. */
export function stripPreambles(text: string, table: CostTable): PreambleStrip {
  const refuge = lengthAt(text, ISTIADHA, table);
  const name = lengthAt(text.slice(refuge), BASMALA, table);
  return { offset: refuge + name, basmala: name > 0, basmalaOffset: name > 0 ? refuge : 0 };
}

/** The best fitting length of a preamble at the text's start, or 0. */
function lengthAt(text: string, preamble: string, table: CostTable) {
  const expected = table.encode(preamble);
  const heard = table.encode(text.slice(0, preamble.length + TOLERANCE));
  let best = { length: 0, distance: Infinity };
  for (let length = preamble.length - TOLERANCE; length <= heard.length; length++) {
    const distance = normalizedDistance(heard.subarray(0, length), expected.subarray(0, length), table);
    const closer = off(length, preamble) < off(best.length, preamble);
    if (distance < best.distance || (distance === best.distance && closer)) best = { length, distance };
  }
  return best.distance <= STRIP_DISTANCE ? best.length : 0;
}

const off = (length: number, preamble: string) => Math.abs(length - preamble.length);

/** Whether the text may still be the beginning of a preamble. */
export const preamblePending = (text: string, table: CostTable) =>
  !text || [ISTIADHA, BASMALA].some((preamble) => begins(text, preamble, table));

export const growingIstiadha = (text: string, table: CostTable) => begins(text, ISTIADHA, table);

const begins = (text: string, preamble: string, table: CostTable) =>
  text.length <= preamble.length + TOLERANCE &&
  normalizedDistance(table.encode(text), table.encode(preamble.slice(0, text.length)), table) <=
    PENDING_DISTANCE;
