import type { ListeningModel, OpenListeningModel } from './listening-model.types';

type Runtime = typeof import('onnxruntime-web');

/** The runtime that `npm run build` copies into the app, loaded once. */
let runtime: Promise<Runtime> | undefined;

export const openListeningModel = (async (file, threads = 2) => {
  runtime ??= loadRuntime();
  const { env, InferenceSession, Tensor } = await runtime;
  env.wasm.wasmPaths = '/ort/';
  // Only an isolated page can share memory between threads.
  env.wasm.numThreads = globalThis.crossOriginIsolated ? threads : 1;
  env.wasm.proxy = true;
  const session = await InferenceSession.create(file, { graphOptimizationLevel: 'all' });
  return { session, Tensor } as unknown as ListeningModel;
}) satisfies OpenListeningModel;

const loadRuntime = () =>
  new Promise<Runtime>((resolve, reject) => {
    const script = document.createElement('script');
    script.src = '/ort/ort.wasm.min.js';
    script.onload = () => resolve((globalThis as unknown as { ort: Runtime }).ort);
    script.onerror = () => {
      runtime = undefined;
      script.remove();
      reject(new Error('the runtime of the listening model could not be loaded'));
    };
    document.head.append(script);
  });
