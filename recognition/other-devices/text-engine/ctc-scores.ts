/** A window of model output: the logarithm of each token's probability, frame by frame. */
export type AcousticLogProbs = {
  readonly logprobs: ArrayLike<number>;
  readonly timeSteps: number;
  readonly vocabSize: number;
  readonly blankId: number;
};

export type ScoredSequence<Item> = Item & {
  /** For each token, how unlikely the sequence is; lower is better. */
  readonly acousticScore: number;
  readonly feasible: boolean;
  readonly minFramesRequired: number;
};

/** The score of a sequence that doesn't fit into the window. */
const IMPOSSIBLE = 1e9;

export const minFramesRequired = (ids: readonly number[]) => 2 * ids.length + 1;

function logAdd(a: number, b: number) {
  if (a === -Infinity) return b;
  if (b === -Infinity) return a;
  return Math.max(a, b) + Math.log1p(Math.exp(-Math.abs(a - b)));
}

/** Scores how likely the tokens are in the window, over all their alignments. */
export function scoreCtcSequence(acoustic: AcousticLogProbs, ids: readonly number[]): number {
  const { logprobs, timeSteps, vocabSize, blankId } = acoustic;
  if (!ids.length || minFramesRequired(ids) > timeSteps) return IMPOSSIBLE;
  const labels = [blankId, ...ids.flatMap((id) => [id, blankId])];
  let column = new Float64Array(labels.length).fill(-Infinity);
  let next = new Float64Array(labels.length);
  column[0] = logprobs[labels[0]];
  column[1] = logprobs[labels[1]];
  for (let frame = 1; frame < timeSteps; frame++) {
    for (let s = 0; s < labels.length; s++) {
      let sum = column[s];
      if (s > 0) sum = logAdd(sum, column[s - 1]);
      if (s > 1 && labels[s] !== blankId && labels[s] !== labels[s - 2]) sum = logAdd(sum, column[s - 2]);
      next[s] = sum + logprobs[frame * vocabSize + labels[s]];
    }
    [column, next] = [next, column];
  }
  const total = logAdd(column[labels.length - 1], column[labels.length - 2]);
  return Number.isFinite(total) ? -total / ids.length : IMPOSSIBLE;
}

/** The likeliest sequence first; of equal ones that with the higher score from before. */
export const scoreCtcCandidates = <
  Item extends { readonly ids: readonly number[]; readonly priorScore?: number },
>(
  acoustic: AcousticLogProbs,
  items: readonly Item[],
): ScoredSequence<Item>[] =>
  items
    .map((item) => {
      const acousticScore = scoreCtcSequence(acoustic, item.ids);
      const feasible = acousticScore < IMPOSSIBLE;
      return { ...item, acousticScore, feasible, minFramesRequired: minFramesRequired(item.ids) };
    })
    .sort(
      (one, other) =>
        one.acousticScore - other.acousticScore || (other.priorScore ?? 0) - (one.priorScore ?? 0),
    );

/** The longest sequence that is about as likely as the likeliest. */
export function chooseLongestStablePrefix<Item extends { readonly ids: readonly number[] }>(
  scored: readonly ScoredSequence<Item>[],
  tolerance = 0.12,
): ScoredSequence<Item> | null {
  const feasible = scored.filter((one) => one.feasible);
  const close = feasible.filter(
    ({ acousticScore }) => acousticScore <= feasible[0].acousticScore + tolerance,
  );
  return close.reduce<ScoredSequence<Item> | null>(
    (choice, one) => (!choice || one.ids.length >= choice.ids.length ? one : choice),
    null,
  );
}
