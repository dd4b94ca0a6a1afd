import { type CostTable, INSERT_DELETE_COST, UNIT, units } from './costs';

// Matches heard sounds with the text of the Quran.

/** The stretch of a long text that a heard text fits best. */
export type SemiGlobalAlignment = {
  readonly cost: number;
  /** The cost for each heard character. */
  readonly distance: number;
  readonly refStart: number;
  readonly refEnd: number;
  /** Heard characters before the match. */
  readonly queryStart: number;
};

type Window = [query: Uint8Array, ref: Uint8Array, refStart: number, refEnd: number, table: CostTable];

/** A phone's native module may do the same, only faster. It returns nothing for what it can't do. */
export type NativeAligner = {
  global(...window: Window): Int32Array | null | undefined;
  semi(...window: [...Window, skipCost: number]): SemiGlobalAlignment | null | undefined;
};

/** Below this many cells a call into native code costs more than it saves. */
const NATIVE_MIN_CELLS = 1500;

function nativeFor([query, , refStart, refEnd]: Window) {
  const native = (globalThis as { __velmoAlign?: NativeAligner }).__velmoAlign;
  return query.length * (refEnd - refStart) >= NATIVE_MIN_CELLS ? native : undefined;
}

/** For each heard character the place in `ref` that it stands for, or -1. */
export const alignGlobal = (...window: Window): Int32Array =>
  nativeFor(window)?.global(...window) ?? alignGlobalDirect(...window);

export function alignSemiGlobal(...given: [...Window, skipCost?: number]): SemiGlobalAlignment {
  const [query, ref, refStart, refEnd, table, skipCost = 0.5] = given;
  const window: Window = [query, ref, refStart, refEnd, table];
  return nativeFor(window)?.semi(...window, skipCost) ?? alignSemiGlobalDirect(...window, skipCost);
}

const EDIT = units(INSERT_DELETE_COST);

const DIAGONAL = 0;
const HEARD_ONLY = 1;
const EXPECTED_ONLY = 2;

/** Reused between calls, since words are aligned again with every new sound. */
let moves = new Uint8Array();

export function alignGlobalDirect(...[query, ref, refStart, refEnd, table]: Window): Int32Array {
  const places = new Int32Array(query.length).fill(-1);
  const width = refEnd - refStart;
  if (query.length === 0 || width <= 0) return places;
  const cells = (query.length + 1) * (width + 1);
  if (moves.length < cells) moves = new Uint8Array(cells);
  const column = Int32Array.from({ length: width + 1 }, (_, j) => j * EDIT);
  const edit = EDIT;
  const taken = moves;

  for (let i = 1; i <= query.length; i++) {
    const costs = table.units.subarray(query[i - 1] * table.size, (query[i - 1] + 1) * table.size);
    const line = i * (width + 1);
    let diagonal = column[0];
    let left = i * edit;
    column[0] = left;
    for (let j = 1; j <= width; j++) {
      const above = column[j];
      // Equal costs: rather a match than a gap, rather too much heard than too little.
      let cell = diagonal + costs[ref[refStart + j - 1]];
      let move = DIAGONAL;
      if (above + edit < cell) {
        cell = above + edit;
        move = HEARD_ONLY;
      }
      if (left + edit < cell) {
        cell = left + edit;
        move = EXPECTED_ONLY;
      }
      taken[line + j] = move;
      diagonal = above;
      left = cell;
      column[j] = cell;
    }
  }

  let i = query.length;
  let j = width;
  while (i > 0 && j > 0) {
    const move = moves[i * (width + 1) + j];
    if (move === DIAGONAL) places[i - 1] = refStart + j - 1;
    if (move !== EXPECTED_ONLY) i--;
    if (move !== HEARD_ONLY) j--;
  }
  return places;
}

export function alignSemiGlobalDirect(
  ...[query, ref, refStart, refEnd, table, skipCost]: [...Window, skipCost: number]
): SemiGlobalAlignment {
  if (query.length === 0) return { cost: 0, distance: 1, refStart, refEnd: refStart, queryStart: 0 };
  const width = Math.max(0, refEnd - refStart);
  const column = new Int32Array(width + 1);
  // Beside its cost a cell knows where its match began: in the reference (upper half) and in what was heard.
  const origins = Int32Array.from({ length: width + 1 }, (_, j) => j << 16);

  const edit = EDIT;
  for (let i = 1; i <= query.length; i++) {
    const costs = table.units.subarray(query[i - 1] * table.size, (query[i - 1] + 1) * table.size);
    const restart = units(i * skipCost);
    let diagonal = column[0];
    let diagonalOrigin = origins[0];
    let left = restart;
    let origin = i;
    column[0] = left;
    origins[0] = origin;
    for (let j = 1; j <= width; j++) {
      const above = column[j];
      const aboveOrigin = origins[j];
      // The first of the cheapest: matched, heard only, expected only, or begun anew.
      let cell = diagonal + costs[ref[refStart + j - 1]];
      let from = diagonalOrigin;
      if (above + edit < cell) {
        cell = above + edit;
        from = aboveOrigin;
      }
      if (left + edit < cell) {
        cell = left + edit;
        from = origin;
      }
      if (restart < cell) {
        cell = restart;
        from = (j << 16) | i;
      }
      diagonal = above;
      diagonalOrigin = aboveOrigin;
      left = cell;
      origin = from;
      column[j] = cell;
      origins[j] = from;
    }
  }

  let end = 0;
  for (let j = 1; j <= width; j++) if (column[j] < column[end]) end = j;
  const cost = column[end] / UNIT;
  return {
    cost,
    distance: cost / query.length,
    refStart: refStart + (origins[end] >>> 16),
    refEnd: refStart + end,
    queryStart: origins[end] & 0xffff,
  };
}
