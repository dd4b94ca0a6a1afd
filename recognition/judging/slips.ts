import type { Tracker } from '../following/tracker';
import type { EncoderFrames } from '../sound/encoder-frames';
import type { WordVerdict } from './verdict';

/** Estimates from the model's inner frames how likely the reciter slipped on a word. */
export type SlipHead = {
  readonly mu: Float32Array;
  readonly sd: Float32Array;
  readonly coef: Float32Array;
  readonly intercept: number;
  readonly strict: number;
  readonly high: number;
};

export type SlipMode = 'strict' | 'high';

/** A head with the frames that it looks at. */
export type SlipWatch = { readonly head: SlipHead; readonly frames: EncoderFrames };

export type SlipHeadJson = {
  readonly mu: readonly number[];
  readonly sd: readonly number[];
  readonly coef: readonly number[];
  readonly intercept: number;
  readonly thresholds: { readonly strict: number; readonly high: number };
};

export const ENCODER_DIM = 512;
/** Frames before and after a word that are looked at too. */
export const SLIP_PAD = 1;
const SLIP_SPAN_CAP = 80;
const FEATURES = 2 * ENCODER_DIM;

export function slipHeadFromJson({ mu, sd, coef, intercept, thresholds }: SlipHeadJson): SlipHead {
  if ([mu, sd, coef].some(({ length }) => length !== FEATURES))
    throw new Error(`slip head expects ${FEATURES} features, got mu ${mu.length}`);
  const [means, deviations, weights] = [mu, sd, coef].map((values) => Float32Array.from(values));
  return { mu: means, sd: deviations, coef: weights, intercept, ...thresholds };
}

/** Not trained yet: this head never suspects anything. */
export const A0W_SLIP_HEAD = slipHeadFromJson({
  mu: Array(FEATURES).fill(0),
  sd: Array(FEATURES).fill(1),
  coef: Array(FEATURES).fill(0),
  intercept: -10,
  thresholds: { strict: 0.5, high: 0.8 },
});

export const slipThreshold = ({ strict, high }: SlipHead, mode: SlipMode) =>
  mode === 'high' ? high : strict;

/** The mean and the maximum of each value in these frames. Of a long stretch, only the middle counts. */
export function poolEncoderSpan(frames: EncoderFrames, from: number, to: number, pad = SLIP_PAD) {
  let [a, b] = from <= to ? [from, to] : [to, from];
  if (b - a > SLIP_SPAN_CAP) {
    const centre = Math.floor((a + b) / 2);
    [a, b] = [centre - SLIP_SPAN_CAP / 2, centre + SLIP_SPAN_CAP / 2];
  }
  const first = Math.max(0, a - pad);
  const end = Math.min(frames.endFrame, Math.max(first + 1, b + pad));
  if (end <= first || !frames.has(first, end)) return null;
  const mean = new Float32Array(frames.dim);
  const max = new Float32Array(frames.dim).fill(-Infinity);
  for (let frame = first; frame < end; frame++)
    for (const [i, value] of frames.row(frame).entries()) {
      mean[i] += value;
      max[i] = Math.max(max[i], value);
    }
  return { mean: mean.map((sum) => sum / (end - first)), max };
}

export function slipProbability(
  { mu, sd, coef, intercept }: SlipHead,
  mean: Float32Array,
  max: Float32Array,
) {
  const features = [...mean, ...max];
  const z = features.reduce((sum, value, i) => sum + ((value - mu[i]) / (sd[i] || 1)) * coef[i], intercept);
  // Written so that no power overflows.
  return z >= 0 ? 1 / (1 + Math.exp(-z)) : Math.exp(z) / (1 + Math.exp(z));
}

export type TrailWordSpan = Pick<WordVerdict, 'surah' | 'ayah' | 'word' | 'wordIndex'> & {
  /** First frame, and one past the last. */
  readonly a: number;
  readonly b: number;
  /** Not heard: the stretch between the words around it. */
  readonly skipped: boolean;
};

/** The frames in which the tracker was at each word. Words left out inside an ayah share the gap. */
export function wordSpansFromTrail(tracker: Tracker): TrailWordSpan[] {
  const { corpus, firstWord, heard, trail } = tracker;
  const frames = new Map<number, { a: number; b: number }>();
  for (const [i, { frame }] of heard.entries()) {
    const word = firstWord + tracker.wordOfCell(trail[i]);
    const { a, b } = frames.get(word) ?? { a: frame, b: frame + 1 };
    frames.set(word, { a: Math.min(a, frame), b: Math.max(b, frame + 1) });
  }
  const span = (wordIndex: number, a: number, b: number, skipped: boolean) => ({
    surah: corpus.wordSurah[wordIndex],
    ayah: corpus.wordAyah[wordIndex],
    word: corpus.wordInAyah[wordIndex],
    wordIndex,
    a,
    b,
    skipped,
  });
  const inOrder = [...frames].sort(([, one], [, other]) => one.a - other.a);
  return inOrder.flatMap(([word, { a, b }], i) => {
    const [next, after] = inOrder[i + 1] ?? [word];
    const missing = corpus.wordAyah[next] === corpus.wordAyah[word] ? Math.max(0, next - word - 1) : 0;
    const room = Math.max(missing, (after?.a ?? b) - b);
    const between = Array.from({ length: missing }, (_, j) => {
      const from = b + Math.floor((room * j) / missing);
      const to = b + Math.floor((room * (j + 1)) / missing);
      return span(word + 1 + j, from, Math.max(from + 1, to), true);
    });
    return [span(word, a, b, false), ...between];
  });
}

/** The verdicts with how likely a slip is, where the frames are at hand. */
export function withSlips(verdicts: readonly WordVerdict[], tracker: Tracker, { head, frames }: SlipWatch) {
  const spans = new Map(wordSpansFromTrail(tracker).map((span) => [span.wordIndex, span]));
  return verdicts.map((verdict) => {
    const span = verdict.state === 'pending' ? undefined : spans.get(verdict.wordIndex);
    const pooled = span && poolEncoderSpan(frames, span.a, span.b);
    return pooled ? { ...verdict, slip: slipProbability(head, pooled.mean, pooled.max) } : verdict;
  });
}
