// Everything that turns sideways turns by these rules: the home's carousel, which goes round, and pagers that
// end at both sides. A position is a real number: item 2 rests at 2, and at 2.5 half of it has left.

/** How far a touch moves before it is a turn or a pull, in px. The stage and the deck over it must agree. */
export const TURN_DECIDE = 12;
/** A release faster than this, in px per ms, moves one item on. */
export const FLICK = 0.35;
/** How much of the drag a pager follows past its first and its last page. */
export const SIDE_EDGE_GIVE = 0.18;
/** The share of its way after which an open sheet, pulled down, closes. */
export const SHEET_CLOSE_PULL = 0.15;

/** What a world shows at so many steps from its own place. */
type TurnTable = readonly (readonly [offset: number, value: number])[];

/** Sideways, in stage widths. */
export const DISTANCE: TurnTable = [
  [-1, 1],
  [0, 0],
  [1, -1],
];
/** Words are gone before the next ones stand on the same spot. */
export const WORDS_OPACITY: TurnTable = [
  [-1, 0],
  [-0.8, 0],
  [0, 1],
  [0.8, 0],
  [1, 0],
];
export const GROUND_OPACITY: TurnTable = [
  [-1, 0],
  [0, 1],
  [1, 0],
];
export const GROUND_SCALE: TurnTable = [
  [-1, 1.05],
  [0, 1],
  [1, 1.05],
];

/** For an interpolation that clamps at both ends. */
export type TurnCurve = { inputRange: number[]; outputRange: number[] };

/** Where one period of the curve touches the next with another value, the jump takes this much of a step. */
const JUMP = 0.0005;
const SAME = 1e-9;

/** The table for one world, repeated in each round of the carousel that a turn can reach. */
export function turnCurve(count: number, index: number, table: TurnTable): TurnCurve {
  if (count <= 1 || table.length === 0) {
    const rest = table.find(([offset]) => offset === 0)?.[1] ?? 0;
    return { inputRange: [0, 1], outputRange: [rest, rest] };
  }
  const inputRange: number[] = [];
  const outputRange: number[] = [];
  for (const round of [-2, -1, 0, 1, 2]) {
    for (const [offset, value] of table) {
      const at = index + round * count + offset;
      const last = inputRange.at(-1) ?? Number.NEGATIVE_INFINITY;
      if (at < last - SAME) continue;
      inputRange.push(at > last ? at : last + JUMP);
      outputRange.push(value);
    }
  }
  return { inputRange, outputRange };
}

// A worklet can only use what stands above it in the file, so the helpers come first.

function nearest(position: number) {
  'worklet';
  return Math.floor(position + 0.5);
}

function besideAtMost(base: number, position: number) {
  'worklet';
  return Math.min(base + 1, Math.max(base - 1, position));
}

/** Never negative, unlike the remainder. */
export function mod(i: number, n: number) {
  'worklet';
  return ((i % n) + n) % n;
}

/** Steps between the position and a world, the shorter way round. */
export function stageAway(position: number, index: number, count: number) {
  'worklet';
  if (count <= 1) return 0;
  const away = mod(position - index, count);
  return Math.min(away, count - away);
}

/** Between one and two steps away a world stays as it was, or it would flicker at the edge. */
export function stageDraws(drawn: boolean, away: number) {
  'worklet';
  if (away <= 1.000001) return true;
  return away < 1.999999 && drawn;
}

/** Null until the touch has gone far enough to tell. */
export function stageTouchWay(dx: number, dy: number, threshold: number) {
  'worklet';
  const [across, along] = [Math.abs(dx), Math.abs(dy)];
  if (across < threshold && along < threshold) return null;
  return across > along ? 'across' : 'upright';
}

/** One drag never goes further than to the neighbour. */
export function stageDrag(start: number, dx: number, width: number) {
  'worklet';
  if (!(width > 0)) return start;
  return besideAtMost(nearest(start), start - dx / width);
}

/** Where a drag released at `vx` px per ms lands. A flick doesn't take back a drag that passed half an item. */
export function turnTarget(start: number, position: number, vx: number) {
  'worklet';
  const base = nearest(start);
  const to = nearest(position);
  const flicked = Math.abs(vx) > FLICK && to === base;
  return besideAtMost(base, flicked ? base - Math.sign(vx) : to);
}

export function stageLanding(start: number, dx: number, width: number, vx: number) {
  'worklet';
  return width > 0 ? turnTarget(start, start - dx / width, vx) : nearest(start);
}

export function sideDrag(start: number, dx: number, width: number, last: number) {
  'worklet';
  const at = stageDrag(start, dx, width);
  if (!(width > 0)) return at;
  if (at < 0) return at * SIDE_EDGE_GIVE;
  return at > last ? last + (at - last) * SIDE_EDGE_GIVE : at;
}

export function sideLanding(start: number, dx: number, width: number, vx: number, last: number) {
  'worklet';
  return Math.min(last, Math.max(0, stageLanding(start, dx, width, vx)));
}

/** The dot of the world that is nearest while the stage turns. */
export function litMode(position: number, count: number) {
  'worklet';
  return count <= 1 ? 0 : mod(nearest(position), count);
}

/** The kind a turn landed on, and its place now: worlds may have come or gone since the turn began. */
export function landing<Kind>(
  before: readonly Kind[],
  target: number,
  now: readonly Kind[],
): { kind: Kind | undefined; index: number } {
  const index = Math.max(0, now.indexOf(before[mod(nearest(target), before.length)]));
  return { kind: now[index], index };
}

/** Where a sheet let go at `lift` comes to rest: it opens past half its way, and closes after a short pull. */
export function sheetRest(lift: number, range: number, from: 'open' | 'closed') {
  'worklet';
  const opens = from === 'open' ? lift >= range * (1 - SHEET_CLOSE_PULL) : lift > range / 2;
  return opens ? range : 0;
}
