/** Ayahs laid end to end. Words and ayahs count from 0 through all of them. */
export type Layout = {
  readonly sounds: string;
  readonly words: number;
  /** Where each word starts; last where all end. */
  readonly starts: readonly number[];
  readonly slots: readonly { readonly first: number; readonly last: number }[];
  /** The ayahs that lie whole between two words. */
  readonly between: (from: number, to: number) => number[];
};

export function layOut(ayahs: readonly (readonly string[])[]): Layout {
  const starts = [0];
  const slots: { first: number; last: number }[] = [];
  for (const words of ayahs) {
    slots.push({ first: starts.length - 1, last: starts.length + words.length - 2 });
    for (const word of words) starts.push(starts[starts.length - 1] + word.length);
  }
  return {
    sounds: ayahs.flat().join(''),
    words: starts.length - 1,
    starts,
    slots,
    between: (from, to) =>
      slots.flatMap(({ first, last }, slot) => (first > from && last < to ? [slot] : [])),
  };
}

/** A stretch of recitation: its cost over each stretch of words (first × words + last), and as a preamble. */
export type Segment = { readonly spans: Float64Array; readonly preamble: number; readonly length: number };

/** The words that a segment was. */
export type Match = { readonly segment: number; readonly first: number; readonly last: number };

type Costs = {
  /** For each sound of a segment that matches nothing. */
  readonly garbage: number;
  /** For each sound of the words that are skipped between two matches. */
  readonly wcost: number;
  /** For going back. */
  readonly restart: number;
  /** For skipping whole ayahs, however many. */
  readonly jump: number;
};
type Step = { readonly from: number; readonly match?: Match };

/** Matches each segment, in order, with a stretch of words, a preamble or nothing, at the least total cost. */
export function explainSegments(
  segments: readonly Segment[],
  layout: Layout,
  costs: Costs,
  allowJumps: boolean,
) {
  const { words } = layout;
  const move = moves(layout, costs, allowJumps);
  // The state is the word that was recited last; the one past all words: none yet.
  let state = new Float64Array(words + 1).fill(Infinity);
  state[words] = 0;
  const steps: Step[][] = [];

  for (const [segment, { spans, preamble, length }] of segments.entries()) {
    const next = new Float64Array(words + 1).fill(Infinity);
    const step: Step[] = [];
    for (let first = 0; first < words; first++) {
      let from = 0;
      for (let s = 1; s <= words; s++)
        if (state[s] + move[s * words + first] < state[from] + move[from * words + first]) from = s;
      const entry = state[from] + move[from * words + first];
      for (let last = first; last < words; last++) {
        const cost = entry + spans[first * words + last];
        if (cost >= next[last]) continue;
        next[last] = cost;
        step[last] = { from, match: { segment, first, last } };
      }
    }
    for (let s = 0; s <= words; s++) {
      const ignored = state[s] + costs.garbage * length;
      if (ignored >= next[s]) continue;
      next[s] = ignored;
      step[s] = { from: s };
    }
    if (state[words] + preamble < next[words]) {
      next[words] = state[words] + preamble;
      step[words] = { from: words };
    }
    steps.push(step);
    state = next;
  }

  const cost = Math.min(...state);
  let at = state.indexOf(cost);
  const matches: Match[] = [];
  for (const step of steps.toReversed()) {
    const { from, match } = step[at];
    if (match) matches.unshift(match);
    at = from;
  }
  return { cost, matches };
}

/** What it costs to go on from each state with each word. */
function moves(
  { words, starts, slots, between }: Layout,
  { wcost, restart, jump }: Costs,
  allowJumps: boolean,
) {
  const costs = new Float64Array((words + 1) * words);
  for (let from = 0; from < words; from++)
    for (let to = 0; to < words; to++) {
      const skipped = between(from, to);
      const inside = skipped.reduce(
        (sum, slot) => sum + starts[slots[slot].last + 1] - starts[slots[slot].first],
        0,
      );
      const passed = wcost * (starts[to] - starts[from + 1] - inside);
      const ahead = skipped.length ? (allowJumps ? jump + passed : Infinity) : passed;
      costs[from * words + to] = to <= from ? restart : ahead;
    }
  return costs;
}
