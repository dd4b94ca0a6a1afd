import { expect, test } from 'vitest';
import { DEFAULT_ZIPFORMER_IO } from './model-io';
import { type ModelTensor, type TensorMaker, ZipformerRunner } from './runner';

class Tensor implements ModelTensor {
  constructor(
    readonly type: string,
    readonly data: Float32Array | BigInt64Array,
    readonly dims: readonly number[],
  ) {}
}

/** A model that answers with its run's number, counted in its memory, and with the window's first value. */
function counting(omitted?: string) {
  const run = async (inputs: Record<string, ModelTensor>) => {
    const [runs] = inputs.processed_lens.data as BigInt64Array;
    const [first] = inputs.x.data as Float32Array;
    const answer = new Float32Array(12 * 251).fill(Number(runs) * 1000 + first);
    const states = DEFAULT_ZIPFORMER_IO.inputs.slice(1).map(({ name }) => [`new_${name}`, inputs[name]]);
    const outputs = Object.fromEntries(states);
    outputs.new_processed_lens = new Tensor('int64', BigInt64Array.of(runs + 1n), [1]);
    outputs.log_probs = new Tensor('float32', answer, [1, 12, 251]);
    if (omitted) delete outputs[omitted];
    return outputs;
  };
  return new ZipformerRunner({ run }, DEFAULT_ZIPFORMER_IO, Tensor as unknown as TensorMaker);
}

const frames = (from: number, count: number) =>
  Array.from({ length: count }, (_, i) => new Float32Array(80).fill(from + i));

test('runs on windows of 61 frames, 48 apart, and remembers from run to run', async () => {
  const runner = counting();
  expect(await runner.accept(frames(0, 60))).toMatchObject({ frames: 0 });
  expect(await runner.accept(frames(60, 1))).toMatchObject({ frames: 12 });
  const { logProbs, frames: count } = await runner.accept(frames(61, 96));
  expect([count, logProbs[0], logProbs[12 * 251]]).toEqual([24, 1048, 2096]);
  runner.reset();
  expect((await runner.accept(frames(0, 61))).logProbs[0]).toBe(0);
});

test('a model without a needed output is refused with its name', async () => {
  await expect(counting('log_probs').accept(frames(0, 61))).rejects.toThrow('missing log_probs');
  await expect(counting('new_embed_states').accept(frames(0, 61))).rejects.toThrow(
    'missing new_embed_states',
  );
});

test('the description names 99 inputs and 100 outputs', () => {
  const { inputs, outputs } = DEFAULT_ZIPFORMER_IO;
  expect([inputs.length, outputs.length]).toEqual([99, 100]);
  expect(inputs.find(({ name }) => name === 'cached_nonlin_attn_9')?.dims).toEqual([1, 1, 32, 384]);
});
