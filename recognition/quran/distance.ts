import { type CostTable, INSERT_DELETE_COST, UNIT, units } from './costs';

const EDIT = units(INSERT_DELETE_COST);
const TOO_FAR = 10 ** 9;

/** Reused between calls: the fallback makes thousands. */
let column = new Int32Array(512);

/** The cost of turning what was heard into what was expected. Gives up with Infinity once it must exceed `limit`. */
export function weightedLevenshtein(
  heard: Uint8Array,
  expected: Uint8Array,
  table: CostTable,
  limit = Infinity,
): number {
  const columns = expected.length;
  const bound = Math.min(TOO_FAR, limit * UNIT);
  // Further from the diagonal than this, the gaps there and back alone cost more than the limit.
  const gaps = Math.floor(bound / EDIT);
  const ahead = Math.min(columns, Math.floor((gaps + columns - heard.length) / 2));
  const behind = Math.min(heard.length, Math.floor((gaps + heard.length - columns) / 2));
  if (ahead < 0 || behind < 0) return Infinity;
  if (column.length <= columns) column = new Int32Array(2 * columns);
  column.fill(TOO_FAR, 0, columns + 1);
  for (let j = 0; j <= ahead; j++) column[j] = j * EDIT;

  const { units: costs, size } = table;
  const edit = EDIT;
  const cells = column;
  for (let i = 1; i <= heard.length; i++) {
    const row = heard[i - 1] * size;
    const first = Math.max(1, i - behind);
    const last = Math.min(columns, i + ahead);
    let left = first === 1 ? i * edit : TOO_FAR;
    let least = left;
    let diagonal = cells[first - 1];
    cells[first - 1] = left;
    for (let j = first; j <= last; j++) {
      const above = cells[j];
      let cell = diagonal + costs[row + expected[j - 1]];
      if (above + edit < cell) cell = above + edit;
      if (left + edit < cell) cell = left + edit;
      if (cell < least) least = cell;
      diagonal = above;
      left = cell;
      cells[j] = cell;
    }
    if (least > bound) return Infinity;
  }
  return column[columns] / UNIT;
}

/** What it costs, in whole units, to turn what was heard into each beginning of a text, from none of it to all. */
export function prefixCosts(heard: Uint8Array, expected: Uint8Array, table: CostTable): Int32Array {
  weightedLevenshtein(heard, expected, table);
  return column.slice(0, expected.length + 1);
}

/** The cost of turning what was heard into the beginning of a text, cut where that is cheapest. */
export const prefixCost = (heard: Uint8Array, expected: Uint8Array, table: CostTable) =>
  Math.min(...prefixCosts(heard, expected, table)) / UNIT;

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
