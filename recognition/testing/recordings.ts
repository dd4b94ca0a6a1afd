import { readFileSync } from 'node:fs';
import { env, InferenceSession, Tensor } from 'onnxruntime-web';
import type { ModelSession, TensorMaker } from '../sound/runner';

const HEADER = 44;

/** A recording of `say.mjs`, as the recogniser takes it. */
export function recording(name: 'ikhlas' | 'qadr-without-a-word'): Float32Array {
  const file = readFileSync(`recognition/testing/recordings/${name}.wav`);
  return Float32Array.from({ length: (file.length - HEADER) / 2 }, (_, i) => {
    return file.readInt16LE(HEADER + 2 * i) / 32_768;
  });
}

/** The real listening model. */
export async function openModel() {
  env.wasm.numThreads = 1;
  const session = await InferenceSession.create(readFileSync('recognition/model/listener.int8.onnx'));
  return { session, Tensor } as unknown as { session: ModelSession; Tensor: TensorMaker };
}
