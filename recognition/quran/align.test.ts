import { afterEach, expect, test } from 'vitest';
import { corpus } from '../testing/quran';
import { alignGlobal, alignSemiGlobal } from './align';
import { costTable } from './costs';
import { normalizedDistance, weightedLevenshtein } from './distance';

const table = costTable();

/** Pairs of short texts out of the Quran, the same ones each time. */
const pairs = Array.from({ length: 300 }, (_, i) =>
  [i * 977, i * 1709 + 40].map((at, side) =>
    table.encode(corpus.text.slice(at, at + 1 + ((i * (side + 3)) % 29))),
  ),
);

/** The least cost by plain recursion. `skip` is what a heard id before the match costs; then any stretch will do. */
function least(heard: Uint8Array, expected: Uint8Array, skip?: number): number {
  const free = skip !== undefined;
  const rows = Array.from({ length: heard.length + 1 }, () => new Array<number>(expected.length + 1).fill(0));
  for (let i = 0; i <= heard.length; i++)
    for (let j = 0; j <= expected.length; j++) {
      const ways = free ? [i * skip] : i + j === 0 ? [0] : [];
      if (i && j) ways.push(rows[i - 1][j - 1] + table.cost(heard[i - 1], expected[j - 1]));
      if (i) ways.push(rows[i - 1][j] + 1);
      if (j) ways.push(rows[i][j - 1] + 1);
      rows[i][j] = Math.min(...ways);
    }
  return free ? Math.min(...rows[heard.length]) : rows[heard.length][expected.length];
}

test('distances are the least there are, and a limit only cuts off what lies above it', () => {
  for (const [heard, expected] of pairs) {
    const distance = weightedLevenshtein(heard, expected, table);
    expect(distance).toBeCloseTo(least(heard, expected), 4);
    expect(weightedLevenshtein(heard, expected, table, distance)).toBe(distance);
    expect(weightedLevenshtein(heard, expected, table, distance * 0.6)).toBeGreaterThanOrEqual(distance);
  }
  const [some, none] = [table.encode('قُل'), new Uint8Array()];
  expect([normalizedDistance(none, none, table), normalizedDistance(some, none, table)]).toEqual([0, 1]);
});

test('the best stretch is found for the least cost', () => {
  for (const [heard, expected] of pairs) {
    const match = alignSemiGlobal(heard, expected, 0, expected.length, table);
    expect(match.cost).toBeCloseTo(least(heard, expected, 0.5), 4);
    const stretch = expected.subarray(match.refStart, match.refEnd);
    const own = weightedLevenshtein(heard.subarray(match.queryStart), stretch, table);
    expect(own + match.queryStart / 2).toBeCloseTo(match.cost, 4);
  }
});

test('each heard character is placed, rather late than early', () => {
  const [heard, expected] = ['قُلقُل', 'قُلهُوَقُل'].map((text) => table.encode(text));
  expect([...alignGlobal(heard, expected, 0, expected.length, table)]).toEqual([0, 1, 2, 7, 8, 9]);
  expect([...alignGlobal(heard, expected, 4, 4, table)]).toEqual([-1, -1, -1, -1, -1, -1]);
});

afterEach(() => {
  delete (globalThis as { __velmoAlign?: unknown }).__velmoAlign;
});

test('a native aligner is asked for large alignments, and may decline', () => {
  const asked: number[] = [];
  Object.assign(globalThis, {
    __velmoAlign: { global: (query: Uint8Array) => void asked.push(query.length), semi: () => null },
  });
  const text = table.encode(corpus.text.slice(0, 50));
  const places = alignGlobal(text, text, 0, 50, table);
  alignGlobal(text.subarray(0, 29), text, 0, 50, table);
  expect(asked).toEqual([50]);
  expect([...places]).toEqual(Array.from({ length: 50 }, (_, i) => i));
});
