import { NativeModules } from 'react-native';
import type { ListeningModel, OpenListeningModel } from './listening-model.types';

export const openListeningModel = (async (file, threads = 2) => {
  // Loads the native library here, where an error only fails this call. The package would load it on import, and crash
  // the app in a build without it.
  if (!('OrtApi' in globalThis) && !NativeModules.Onnxruntime?.install())
    throw new Error('The runtime of the listening model is missing');
  const { InferenceSession, Tensor } = await import('onnxruntime-react-native');
  const session = await InferenceSession.create(file, {
    intraOpNumThreads: threads,
    interOpNumThreads: 1,
    graphOptimizationLevel: 'all',
  });
  return { session, Tensor } as unknown as ListeningModel;
}) satisfies OpenListeningModel;
