import { readFileSync } from 'node:fs';
import type { InferenceSession, Tensor } from 'onnxruntime-web';
import type { Device } from './device';

type Numbers = Float32Array<ArrayBuffer> | BigInt64Array<ArrayBuffer>;
type Kind = 'float32' | 'int64';
type AppTensor = { type: Kind; cpuData: Numbers; dims: readonly number[] };
type AppTensorMaker = new (type: Kind, data: Numbers, dims: readonly number[]) => AppTensor;

export type ModelRuntime = typeof import('onnxruntime-web');

/**
 * Runs the listening model. Like the phone's library, it puts its functions into the app's global object (`JsiMain.cpp` of
 * onnxruntime-react-native). Without a runtime it is like a phone that can't load that library.
 */
export function makeListeningModel(device: Device, runtime?: ModelRuntime) {
  const { clock } = device;
  const createSession = (AppTensor: AppTensorMaker, { env, InferenceSession, Tensor }: ModelRuntime) => {
    let session: InferenceSession;
    const namesOf = (names: readonly string[] = []) => names.map((name) => ({ name, isTensor: false }));
    const load = async (path: string) => {
      env.wasm.numThreads = 1;
      session = await InferenceSession.create(readFileSync(path));
    };
    const run = async (inputs: Record<string, AppTensor>) => {
      const feeds: Record<string, Tensor> = {};
      const makers = {} as Record<Kind, new (data: ArrayLike<number | bigint>) => Numbers>;
      for (const [name, { type, cpuData, dims }] of Object.entries(inputs)) {
        const Own = type === 'int64' ? BigInt64Array : Float32Array;
        // The library ignores where in its memory an array begins.
        feeds[name] = new Tensor(type, new Own(cpuData.buffer, 0, cpuData.length), dims);
        makers[type] = cpuData.constructor as (typeof makers)[Kind];
      }
      const outputs = Object.entries(await session.run(feeds)).map(([name, { type, data, dims }]) => {
        const kind = type as Kind;
        return [name, new AppTensor(kind, new makers[kind](data as Numbers), dims)];
      });
      return Object.fromEntries(outputs);
    };
    return {
      loadModel: (path: string) => clock.during(load(path)),
      run: (inputs: Record<string, AppTensor>) => clock.during(run(inputs)),
      get inputMetadata() {
        return namesOf(session.inputNames);
      },
      get outputMetadata() {
        return namesOf(session.outputNames);
      },
      dispose() {},
    };
  };

  const install = () => {
    if (!runtime) throw new Error('dlopen failed: library "libonnxruntimejsi.so" not found');
    let Tensor: AppTensorMaker;
    device.world.OrtApi = {
      initOrtOnce: (_: number, given: AppTensorMaker) => {
        Tensor = given;
      },
      listSupportedBackends: () => [{ name: 'cpu' }],
      createInferenceSession: () => createSession(Tensor, runtime),
    };
    return true;
  };
  return { turbo: () => ({ Onnxruntime: { install } }) };
}
