import { type CostTable, INSERT_DELETE_COST } from './costs';

/** The cost of turning what was heard into what was expected. Gives up with Infinity once it must exceed `limit`. */
export function weightedLevenshtein(
  heard: Uint8Array,
  expected: Uint8Array,
  { matrix, size }: CostTable,
  limit = Infinity,
): number {
  const columns = expected.length;
  // A cell this far from the diagonal has cost more than the limit in gaps alone.
  const band = Math.min(Math.max(columns, heard.length), Math.floor(limit) + 1);
  let above = new Float32Array(columns + 1).fill(Infinity);
  let row = new Float32Array(columns + 1).fill(Infinity);
  for (let j = 0; j <= Math.min(band, columns); j++) above[j] = j;

  for (let i = 1; i <= heard.length; i++) {
    const costs = heard[i - 1] * size;
    const first = Math.max(1, i - band);
    const last = Math.min(columns, i + band);
    row[first - 1] = first === 1 ? i : Infinity;
    let least = row[first - 1];
    let left = least;
    for (let j = first; j <= last; j++) {
      let cell = above[j - 1] + matrix[costs + expected[j - 1]];
      const inserted = above[j] + INSERT_DELETE_COST;
      if (inserted < cell) cell = inserted;
      const skipped = left + INSERT_DELETE_COST;
      if (skipped < cell) cell = skipped;
      left = row[j] = Math.fround(cell);
      if (left < least) least = left;
    }
    if (last < columns) row[last + 1] = Infinity;
    if (least > limit) return Infinity;
    [above, row] = [row, above];
  }
  return above[columns];
}

/** The distance for each character of the longer text: 0 is the same, 1 another text altogether. */
export function normalizedDistance(
  heard: Uint8Array,
  expected: Uint8Array,
  table: CostTable,
  limit = Infinity,
): number {
  const longer = Math.max(heard.length, expected.length);
  if (longer === 0) return 0;
  if (heard.length === 0 || expected.length === 0) return 1;
  // A little more, so that rounding never loses a distance of just the limit.
  return weightedLevenshtein(heard, expected, table, limit * longer + 1e-6) / longer;
}
