import type { NativeAligner } from '@/recognition/quran/align';
import { INSERT_DELETE_COST } from '@/recognition/quran/costs';
import type { RunnerOutput } from '@/recognition/sound/runner';

// A phone may have a native listener, which runs the microphone and the model outside of the script. The session then
// only reads the model's output, and everything after that stays the same.

/** A step of heard sound, and how many model outputs are ready. */
export type NativeChunk = { seq: number; runs: number; ms: number; waiting: number };

type Subscription = { remove(): void };

/** The native module. */
export type ListenerModule = {
  load(path: string, threads: number): Promise<void>;
  reset(): void;
  /** Resets the model after this chunk. */
  resetAfter(seq: number): void;
  nextChunk(): NativeChunk | null | undefined;
  startMic(): Promise<number>;
  stopMic(): void;
  feed(samples: Float32Array): void;
  /** Adds silence at the end. Resolves to the number of model outputs for it. */
  finish(tailSeconds: number): Promise<number>;
  take(
    logProbs: Float32Array,
    encoder: Float32Array,
  ): { frames: number; vocab: number; encoderFrames: number; encoderDim: number } | null | undefined;
  keepPcm(on: boolean): void;
  takePcm(samples: Float32Array): boolean;
  addListener(event: 'onReady' | 'onError', notify: (event: { message?: string }) => void): Subscription;
  setCosts(matrix: Float32Array, size: number, edit: number): void;
  alignGlobal(query: Uint8Array, window: Uint8Array, from: number, places: Int32Array): boolean;
  alignSemiGlobal(
    query: Uint8Array,
    window: Uint8Array,
    from: number,
    skip: number,
  ): readonly number[] | null;
};

export type NativeListener = Omit<
  ListenerModule,
  'take' | 'takePcm' | 'addListener' | 'setCosts' | 'alignGlobal' | 'alignSemiGlobal'
> & {
  take(): RunnerOutput | null;
  takePcm(count: number): Float32Array | null;
  onReady(notify: () => void): Subscription;
  onError(notify: (message: string) => void): Subscription;
};

/** The most values in one output. */
const TAKEN = { logProbs: 24_576, encoder: 49_152 };

export function wrapListener(module: ListenerModule): NativeListener {
  const logProbs = new Float32Array(TAKEN.logProbs);
  const encoder = new Float32Array(TAKEN.encoder);
  return {
    load: (path, threads) => module.load(path, threads),
    reset: () => module.reset(),
    resetAfter: (seq) => module.resetAfter(seq),
    nextChunk: () => module.nextChunk(),
    startMic: () => module.startMic(),
    stopMic: () => module.stopMic(),
    feed: (samples) => module.feed(samples),
    finish: (tailSeconds) => module.finish(tailSeconds),
    keepPcm: (on) => module.keepPcm(on),
    take: () => {
      const run = module.take(logProbs, encoder);
      if (!run) return null;
      const { frames, vocab, encoderFrames, encoderDim } = run;
      const output = { logProbs: logProbs.slice(0, frames * vocab), frames };
      if (encoderFrames <= 0 || encoderDim <= 0) return output;
      return { ...output, encoder: encoder.slice(0, encoderFrames * encoderDim), encoderFrames };
    },
    takePcm: (count) => {
      const samples = new Float32Array(count);
      return module.takePcm(samples) ? samples : null;
    },
    onReady: (notify) => module.addListener('onReady', () => notify()),
    onError: (notify) => module.addListener('onError', ({ message = '' }) => notify(message)),
  };
}

/** The native alignment, which the recogniser uses for long texts. */
export function alignerOf(module: ListenerModule): NativeAligner {
  let costs: Float32Array | null = null;
  const knows = (query: unknown, ref: unknown, { matrix, size }: { matrix: unknown; size: number }) => {
    if (!(query instanceof Uint8Array && ref instanceof Uint8Array && matrix instanceof Float32Array))
      return false;
    if (matrix !== costs) module.setCosts(matrix, size, INSERT_DELETE_COST);
    costs = matrix;
    return true;
  };
  return {
    global: (query, ref, from, to, table) => {
      if (!knows(query, ref, table)) return null;
      const places = new Int32Array(query.length);
      return module.alignGlobal(query, ref.subarray(from, to), from, places) ? places : null;
    },
    semi: (query, ref, from, to, table, skip) => {
      if (!knows(query, ref, table)) return null;
      const found = module.alignSemiGlobal(query, ref.subarray(from, Math.max(from, to)), from, skip);
      if (found?.length !== 5) return null;
      const [cost, distance, refStart, refEnd, queryStart] = found;
      return { cost, distance, refStart, refEnd, queryStart };
    },
  };
}
