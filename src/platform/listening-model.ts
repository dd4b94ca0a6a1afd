import { NativeModules } from 'react-native';
import type { ListeningModel, OpenListeningModel } from './listening-model.types';

export const openListeningModel = (async (file, threads = 2) => {
  // The runtime is native: a build without it must still start. The package would load its library while it is itself
  // being loaded, where an error ends the app. Here it only ends this.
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
