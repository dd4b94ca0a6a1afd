import type { ModelIo } from './model-io';

export type ModelTensor = { readonly data: unknown; readonly dims: readonly number[] };
export type TensorMaker = new (
  type: 'float32' | 'int64',
  data: Float32Array | BigInt64Array,
  dims: readonly number[],
) => ModelTensor;

/** Runs the model: a session of onnxruntime, in the browser, in Node or on a phone. */
export type ModelSession = {
  run(inputs: Record<string, ModelTensor>): Promise<Record<string, ModelTensor>>;
};

/** A whole runtime, for a caller that has the model's bytes but no session of it. */
export type ModelRuntime = {
  readonly InferenceSession: {
    create(
      model: Uint8Array,
      options: { executionProviders: readonly string[]; graphOptimizationLevel: 'all' },
    ): Promise<ModelSession>;
  };
  readonly Tensor: TensorMaker;
  readonly env?: { wasm?: { numThreads?: number } };
  readonly listSupportedBackends?: () => readonly { name: string }[];
};

/** Frame by frame: the logarithm of each class's probability, and the model's inner frames where it gives them. */
export type RunnerOutput = {
  readonly logProbs: Float32Array;
  readonly frames: number;
  readonly encoder?: Float32Array;
  readonly encoderFrames?: number;
};

type States = Record<string, ModelTensor>;

/** Runs the model over the features as they come, and carries its memory from run to run. */
export class ZipformerRunner {
  private states: States;
  private buffer: Float32Array[] = [];

  constructor(
    private readonly session: ModelSession,
    readonly io: ModelIo,
    private readonly Tensor: TensorMaker,
  ) {
    this.states = this.blankStates();
  }

  static async create(
    runtime: ModelRuntime,
    model: Uint8Array,
    io: ModelIo,
    executionProviders: readonly string[] = defaultExecutionProviders(runtime),
  ) {
    prepareOrtWasm(runtime);
    const options = { executionProviders, graphOptimizationLevel: 'all' as const };
    return new ZipformerRunner(await runtime.InferenceSession.create(model, options), io, runtime.Tensor);
  }

  async accept(frames: readonly Float32Array[]): Promise<RunnerOutput> {
    this.buffer.push(...frames);
    const logProbs: Float32Array[] = [];
    const encoder: Float32Array[] = [];
    let width = 0;
    while (this.buffer.length >= this.io.T) {
      const outputs = await this.session.run({ x: this.window(), ...this.states });
      logProbs.push(this.logProbs(outputs));
      const inner = this.io.encoderFrames ? outputs[this.io.encoderFrames] : undefined;
      if (inner?.dims.length === 3 && inner.dims[1] * inner.dims[2] > 0) {
        width = inner.dims[2];
        encoder.push(floats(inner).subarray(0, inner.dims[1] * width));
      }
      this.states = this.nextStates(outputs);
      this.buffer.splice(0, this.io.hop);
    }
    const joined = join(logProbs);
    const output = { logProbs: joined, frames: joined.length / this.io.vocabSize };
    if (!encoder.length) return output;
    const inner = join(encoder);
    return { ...output, encoder: inner, encoderFrames: inner.length / width };
  }

  reset() {
    this.buffer = [];
    this.states = this.blankStates();
  }

  private window() {
    const { T, featureDim } = this.io;
    const features = new Float32Array(T * featureDim);
    for (let i = 0; i < T; i++) features.set(this.buffer[i], i * featureDim);
    return new this.Tensor('float32', features, [1, T, featureDim]);
  }

  private logProbs(outputs: States) {
    const tensor = outputs.log_probs;
    if (!tensor) throw new Error('model output missing log_probs');
    const data = floats(tensor);
    const frames = tensor.dims.length >= 2 ? tensor.dims[1] : data.length / this.io.vocabSize;
    return data.subarray(0, frames * this.io.vocabSize);
  }

  private nextStates(outputs: States): States {
    const states: States = {};
    for (const name of Object.keys(this.states)) {
      const next = outputs[`new_${name}`];
      if (!next) throw new Error(`model missing new_${name}`);
      states[name] = next;
    }
    return states;
  }

  private blankStates(): States {
    const states: States = {};
    for (const { name, dims, dtype } of this.io.inputs) {
      if (name === 'x') continue;
      const size = dims.reduce((one, other) => one * other, 1);
      states[name] = new this.Tensor(dtype, blank(dtype, size), dims);
    }
    return states;
  }
}

/** Prefers web assembly where the runtime has it, else the plain processor. */
export function defaultExecutionProviders(runtime: ModelRuntime): string[] {
  const names = runtime.listSupportedBackends?.().map(({ name }) => name) ?? [];
  const listed = ['wasm', 'cpu'].find((name) => names.includes(name));
  return [listed ?? (runtime.env?.wasm ? 'wasm' : 'cpu')];
}

/** Without a count the runtime would ask for threads, which a page has only when it is isolated. */
export function prepareOrtWasm({ env }: ModelRuntime) {
  const threads = env?.wasm?.numThreads;
  if (env?.wasm && !(Number.isInteger(threads) && Number(threads) > 0)) env.wasm.numThreads = 1;
}

function blank(dtype: 'float32' | 'int64', size: number) {
  if (dtype === 'float32') return new Float32Array(size);
  if (typeof BigInt64Array === 'undefined') throw new Error('int64 cache states cannot be built here');
  return new BigInt64Array(size);
}

const floats = ({ data }: ModelTensor) =>
  data instanceof Float32Array ? data : Float32Array.from(data as ArrayLike<number>);

function join(blocks: Float32Array[]) {
  const joined = new Float32Array(blocks.reduce((length, block) => length + block.length, 0));
  let at = 0;
  for (const block of blocks) {
    joined.set(block, at);
    at += block.length;
  }
  return joined;
}
