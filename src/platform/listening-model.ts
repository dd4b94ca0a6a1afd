import type { ListeningModel, OpenListeningModel } from './listening-model.types';

export const openListeningModel = (async (file, threads = 2) => {
  // The runtime is native: a build without it must still start.
  const { InferenceSession, Tensor } = await import('onnxruntime-react-native');
  const session = await InferenceSession.create(file, {
    intraOpNumThreads: threads,
    interOpNumThreads: 1,
    graphOptimizationLevel: 'all',
  });
  return { session, Tensor } as unknown as ListeningModel;
}) satisfies OpenListeningModel;
