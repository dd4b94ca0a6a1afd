import type { ZipformerSession } from '@/recognition/session/session';
import type { ModelSession, RunnerOutput, TensorMaker } from '@/recognition/sound/runner';

/** Replaces the model in a session that gets its output from the native listener. */
export const NO_SESSION: ModelSession = {
  run: async () => {
    throw new Error('listener: the model runs on the native side');
  },
};

/** Holds no real data, since the native listener keeps the model's memory. */
export const NoTensor: TensorMaker = class {
  readonly data: Float32Array | BigInt64Array;
  constructor(
    readonly type: 'float32' | 'int64',
    _: unknown,
    readonly dims: readonly number[],
  ) {
    this.data = type === 'int64' ? new BigInt64Array(1) : new Float32Array(0);
  }
};

export type NativeAttachment = { expect(runs: number): void; readonly underruns: number };

type Attachable = Pick<ZipformerSession, 'fbank' | 'runner'>;
const has = (object: unknown, ...names: string[]) =>
  names.every((name) => typeof (object as Record<string, unknown> | undefined)?.[name] === 'function');

export const canAttach = ({ fbank, runner }: Partial<Attachable>) =>
  has(fbank, 'acceptWaveform', 'inputFinished') && has(runner, 'accept', 'reset');

const PLACEHOLDER = new Float32Array(0);

/** Makes a session read the model's output from `source`, and ignore its own sound. */
export function attachNative(
  session: Attachable,
  source: { take(): RunnerOutput | null; restart?(): void },
  missing: (runs: number) => void = () => {},
): NativeAttachment {
  if (!canAttach(session)) throw new Error('listener: this Sorune session cannot take native runs');
  let expected = 0;
  let underruns = 0;
  const taken = () => {
    const frames = Array<Float32Array>(expected).fill(PLACEHOLDER);
    expected = 0;
    return frames;
  };
  session.fbank = { acceptWaveform: taken, inputFinished: () => [], reset: () => {} };
  session.runner = {
    io: session.runner.io,
    accept: async (frames) => {
      const runs: RunnerOutput[] = [];
      while (runs.length < frames.length) {
        const run = source.take();
        if (!run) break;
        runs.push(run);
      }
      const short = frames.length - runs.length;
      if (short > 0) {
        underruns += short;
        missing(short);
      }
      return joined(runs);
    },
    reset: () => {
      expected = 0;
      source.restart?.();
    },
  };
  return {
    expect: (runs) => {
      expected += runs;
    },
    get underruns() {
      return underruns;
    },
  };
}

function joined(runs: readonly RunnerOutput[]): RunnerOutput {
  if (runs.length === 1) return runs[0];
  const sum = (numbers: readonly number[]) => numbers.reduce((all, one) => all + one, 0);
  const join = (parts: readonly Float32Array[]) => {
    const all = new Float32Array(sum(parts.map(({ length }) => length)));
    let at = 0;
    for (const part of parts) {
      all.set(part, at);
      at += part.length;
    }
    return all;
  };
  const output = {
    logProbs: join(runs.map((run) => run.logProbs)),
    frames: sum(runs.map((run) => run.frames)),
  };
  const inner = runs.flatMap(({ encoder, encoderFrames }) =>
    encoder && encoderFrames ? [{ encoder, encoderFrames }] : [],
  );
  if (runs.length === 0 || inner.length < runs.length) return output;
  return {
    ...output,
    encoder: join(inner.map(({ encoder }) => encoder)),
    encoderFrames: sum(inner.map(({ encoderFrames }) => encoderFrames)),
  };
}
