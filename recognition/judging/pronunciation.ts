import type { FramePosteriors } from '../sound/posteriors';
import { BLANK_ID } from '../sound/tokens';

/** No score falls below this. */
export const GOP_FLOOR = -20;

/** Scores the best alignment of these sounds, in their order, with the frames. */
export function forcedLogLik(
  posteriors: FramePosteriors,
  labels: readonly number[],
  from: number,
  to: number,
  blank = BLANK_ID,
): number {
  if (to <= from) return labels.length ? -Infinity : 0;
  const states = [blank, ...labels.flatMap((label) => [label, blank])];
  let scores = new Float64Array(states.length).fill(-Infinity);
  let next = new Float64Array(states.length);
  for (let s = 0; s < Math.min(2, states.length); s++) scores[s] = posteriors.logp(from, states[s]);
  for (let frame = from + 1; frame < to; frame++) {
    for (let s = 0; s < states.length; s++) {
      let best = scores[s];
      if (s > 0 && scores[s - 1] > best) best = scores[s - 1];
      const mayLeap = s > 1 && states[s] !== blank && states[s] !== states[s - 2];
      if (mayLeap && scores[s - 2] > best) best = scores[s - 2];
      next[s] = best + posteriors.logp(frame, states[s]);
    }
    [scores, next] = [next, scores];
  }
  return Math.max(...scores.slice(-2));
}

/** Adds up the likeliest sound of each frame, whatever it is. */
export function freeLogLik(posteriors: FramePosteriors, from: number, to: number) {
  let sum = 0;
  for (let frame = from; frame < to; frame++) sum += posteriors.bestLogp(frame);
  return sum;
}

const floored = (score: number) => (Number.isFinite(score) ? Math.max(GOP_FLOOR, score) : GOP_FLOOR);

/** Scores how well a word's sounds fit its frames: said once, said twice, and not said. */
export function wordGop(posteriors: FramePosteriors, ids: readonly number[], from: number, to: number) {
  if (!ids.length || !posteriors.has(from, to)) return null;
  const free = freeLogLik(posteriors, from, to);
  const score = (labels: readonly number[]) =>
    floored((forcedLogLik(posteriors, labels, from, to) - free) / ids.length);
  return { gop: score(ids), gopTwice: score([...ids, ...ids]), gopNone: score([]) };
}

/** A word with the one after it, and the same with the word said twice before. */
export type PairTokens = {
  readonly wordTokens: number;
  readonly once: readonly number[];
  readonly twice: readonly number[];
};

export function pairScores(
  posteriors: FramePosteriors,
  { wordTokens, once, twice }: PairTokens,
  from: number,
  to: number,
) {
  if (!wordTokens || !once.length || !posteriors.has(from, to)) return null;
  const free = freeLogLik(posteriors, from, to);
  const [single, double] = [once, twice].map((labels) => forcedLogLik(posteriors, labels, from, to));
  const gain = single === -Infinity ? -GOP_FLOOR : Math.min(-GOP_FLOOR, (double - single) / wordTokens);
  return {
    repGain: double === -Infinity ? GOP_FLOOR : floored(gain),
    pairGop: floored((single - free) / wordTokens),
  };
}
