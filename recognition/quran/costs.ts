import { SHORT_VOWELS, TOKENS } from '../sound/tokens';

// How alike two sounds are, as the cost of hearing one for the other.

export const INSERT_DELETE_COST = 1;

/** All sums of costs are whole numbers of a ten-thousandth: exact, and fast. */
export const UNIT = 10_000;
export const units = (cost: number) => Math.round(cost * UNIT);

/** Spelled differently, heard alike. */
const SAME: Readonly<Record<string, string>> = {
  '\u06e6': 'ي',
  '\u0649': 'ي',
  '\u06e5': 'و',
  '\u06ba': 'ن',
  '\u06fe': 'م',
  '\u0671': 'ا',
};
const VOWELS: readonly string[] = SHORT_VOWELS;
const MARKS = [...VOWELS, ...'\u0687\u0619\u06e3\u065e\u06dc\u06ea\u0640'];
const HAMZAS = 'ءأإآاؤئٲ';
/** Letters that are easily mistaken for each other. */
const NEAR = ['ذدضتط', 'ظزذصسث', 'جزش', 'ةهت', 'قكغ', 'فبم', 'هح', 'غخ', 'ءع', 'نم', 'نل', 'ظض'];

/** What it costs to have heard one character for another: 0 is the same, 1 another altogether. */
export function charCost(a: string, b: string): number {
  const [one, other] = [SAME[a] ?? a, SAME[b] ?? b];
  if (one === other) return 0;
  if (VOWELS.includes(one) && VOWELS.includes(other)) return 0.1;
  if (MARKS.includes(one) || MARKS.includes(other))
    return MARKS.includes(one) && MARKS.includes(other) ? 0.25 : 1;
  if (HAMZAS.includes(one) && HAMZAS.includes(other)) return 0.1;
  return NEAR.some((group) => group.includes(one) && group.includes(other)) ? 0.25 : 1;
}

/** Every character that a word's sounds are spelled with. */
export const ALPHABET = TOKENS.filter((token) => token.length === 1);
/** Any other character. Also separates surahs, since it matches nothing. */
export const UNKNOWN_ID = ALPHABET.length;
export const TABLE_SIZE = ALPHABET.length + 1;

/** All of them stand in one block of 256 code points. */
const BLOCK = 0x600;
const ids = new Uint8Array(256).fill(UNKNOWN_ID);
for (const [id, ch] of ALPHABET.entries()) ids[ch.charCodeAt(0) - BLOCK] = id;
const idAt = (text: string, i: number) => ids[text.charCodeAt(i) - BLOCK] ?? UNKNOWN_ID;

export const charId = (ch: string) => idAt(ch, 0);

/** The characters as small numbers, with the cost of each pair in one flat table: heard × `size` + expected. */
export class CostTable {
  readonly size = TABLE_SIZE;
  readonly matrix = new Float32Array(TABLE_SIZE * TABLE_SIZE).fill(1);
  /** `matrix` in whole units. */
  readonly units: Int32Array;
  readonly id = charId;

  constructor() {
    for (const [heard, one] of ALPHABET.entries())
      for (const [expected, other] of ALPHABET.entries())
        this.matrix[heard * TABLE_SIZE + expected] = charCost(one, other);
    this.units = Int32Array.from(this.matrix, units);
  }

  encode(text: string): Uint8Array {
    const encoded = new Uint8Array(text.length);
    for (let i = 0; i < text.length; i++) encoded[i] = idAt(text, i);
    return encoded;
  }

  cost(heard: number, expected: number) {
    return this.matrix[heard * TABLE_SIZE + expected];
  }
}

let shared: CostTable | undefined;
/** Always the same table: a native aligner knows it by identity. */
export const costTable = () => (shared ??= new CostTable());
