import { type CostTable, INSERT_DELETE_COST } from './costs';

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

/** A phone's native module may offer the same computations, only faster; it declines with nothing. */
type NativeAligner = {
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

const DIAGONAL = 0;
const HEARD_ONLY = 1;
const EXPECTED_ONLY = 2;

/** Kept from call to call, since words are aligned again with every new sound. */
let moves = new Uint8Array();

export function alignGlobalDirect(...[query, ref, refStart, refEnd, table]: Window): Int32Array {
  const places = new Int32Array(query.length).fill(-1);
  const width = refEnd - refStart;
  if (query.length === 0 || width <= 0) return places;
  const { matrix, size } = table;
  const cells = (query.length + 1) * (width + 1);
  if (moves.length < cells) moves = new Uint8Array(cells);
  let above = Float32Array.from({ length: width + 1 }, (_, j) => j);
  let row = new Float32Array(width + 1);

  for (let i = 1; i <= query.length; i++) {
    const costs = query[i - 1] * size;
    const line = i * (width + 1);
    row[0] = i;
    for (let j = 1; j <= width; j++) {
      // Equal costs: rather a match than a gap, rather too much heard than too little.
      let cell = Math.fround(above[j - 1] + matrix[costs + ref[refStart + j - 1]]);
      let move = DIAGONAL;
      const heardOnly = above[j] + INSERT_DELETE_COST;
      if (heardOnly < cell) {
        cell = heardOnly;
        move = HEARD_ONLY;
      }
      const expectedOnly = row[j - 1] + INSERT_DELETE_COST;
      if (expectedOnly < cell) {
        cell = expectedOnly;
        move = EXPECTED_ONLY;
      }
      row[j] = cell;
      moves[line + j] = move;
    }
    [above, row] = [row, above];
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
  const { matrix, size } = table;
  // Beside its cost a cell knows where its match began: in the reference (upper half) and in what was heard.
  let aboveCosts = new Float32Array(width + 1);
  let aboveOrigins = Int32Array.from({ length: width + 1 }, (_, j) => j << 16);
  let costs = new Float32Array(width + 1);
  let origins = new Int32Array(width + 1);

  for (let i = 1; i <= query.length; i++) {
    const substitutions = matrix.subarray(query[i - 1] * size, (query[i - 1] + 1) * size);
    const restart = Math.fround(i * skipCost);
    let left = restart;
    let leftOrigin = i;
    costs[0] = left;
    origins[0] = leftOrigin;
    let diagonal = aboveCosts[0];
    for (let j = 1; j <= width; j++) {
      const up = aboveCosts[j];
      let cell = Math.fround(diagonal + substitutions[ref[refStart + j - 1]]);
      let origin = aboveOrigins[j - 1];
      const heardOnly = Math.fround(up + INSERT_DELETE_COST);
      if (heardOnly < cell) {
        cell = heardOnly;
        origin = aboveOrigins[j];
      }
      const expectedOnly = Math.fround(left + INSERT_DELETE_COST);
      if (expectedOnly < cell) {
        cell = expectedOnly;
        origin = leftOrigin;
      }
      if (restart < cell) {
        cell = restart;
        origin = (j << 16) | i;
      }
      diagonal = up;
      costs[j] = left = cell;
      origins[j] = leftOrigin = origin;
    }
    [aboveCosts, costs] = [costs, aboveCosts];
    [aboveOrigins, origins] = [origins, aboveOrigins];
  }

  let end = 0;
  for (let j = 1; j <= width; j++) if (aboveCosts[j] < aboveCosts[end]) end = j;
  return {
    cost: aboveCosts[end],
    distance: aboveCosts[end] / query.length,
    refStart: refStart + (aboveOrigins[end] >>> 16),
    refEnd: refStart + end,
    queryStart: aboveOrigins[end] & 0xffff,
  };
}
