import type { CostTable } from '../quran/costs';

/** What a heard sound before or after the text costs. */
const EDGE = 0.5;

/** A column holds the cost of each start (or, backward, each end) of what was heard, for the text read so far. */
export type Column = Float64Array;

export const forwardInit = (n: number): Column => Float64Array.from({ length: n + 1 }, (_, i) => EDGE * i);
export const backwardInit = (n: number): Column =>
  Float64Array.from({ length: n + 1 }, (_, i) => EDGE * (n - i));

/** Reads one more sound of the text. */
export function forwardStep(column: Column, heard: Uint8Array, ref: number, table: CostTable): Column {
  const next = new Float64Array(column.length);
  next[0] = column[0] + 1;
  for (let i = 1; i < column.length; i++)
    next[i] = Math.min(column[i - 1] + table.cost(heard[i - 1], ref), next[i - 1] + 1, column[i] + 1);
  return next;
}

/** Reads a sound backwards; `read` sounds of the text lie from it to the end. */
export function backwardStep(
  column: Column,
  heard: Uint8Array,
  ref: number,
  read: number,
  table: CostTable,
): Column {
  const n = heard.length;
  const next = new Float64Array(column.length);
  next[n] = read;
  for (let i = n - 1; i >= 0; i--)
    next[i] = Math.min(column[i + 1] + table.cost(heard[i], ref), next[i + 1] + 1, column[i] + 1);
  return next;
}

/** The cost of the whole text through the place where the two columns meet. */
export const combine = (forward: Column, backward: Column) =>
  forward.reduce((least, cost, i) => Math.min(least, cost + backward[i]), Infinity);

/** For each sound of the text the heard one that it was, or the last before it, and its share of the cost. */
export function alignPath(heard: Uint8Array, ref: Uint8Array, table: CostTable) {
  const [n, m] = [heard.length, ref.length];
  const width = m + 1;
  const costs = new Float64Array((n + 1) * width);
  for (let j = 0; j <= m; j++) costs[j] = j;
  for (let i = 1; i <= n; i++) {
    costs[i * width] = EDGE * i;
    for (let j = 1; j <= m; j++) {
      const at = i * width + j;
      const matched = costs[at - width - 1] + table.cost(heard[i - 1], ref[j - 1]);
      costs[at] = Math.min(matched, costs[at - width] + 1, costs[at - 1] + 1);
    }
  }
  let row = 0;
  const total = (i: number) => costs[i * width + m] + EDGE * (n - i);
  for (let i = 1; i <= n; i++) if (total(i) < total(row)) row = i;

  const last = new Int32Array(m).fill(-1);
  const rc = new Float64Array(m);
  for (let j = m; j > 0; ) {
    const at = row * width + j;
    const cost = row > 0 ? table.cost(heard[row - 1], ref[j - 1]) : Infinity;
    if (row > 0 && costs[at] === costs[at - width - 1] + cost) {
      rc[j - 1] += cost;
      last[--j] = --row;
    } else if (row > 0 && costs[at] === costs[at - width] + 1) {
      rc[j - 1] += 1;
      row--;
    } else {
      rc[j - 1] += 1;
      last[--j] = row - 1;
    }
  }
  return { last, rc };
}
