import type { ModelSession, TensorMaker } from '@/recognition/sound/runner';

export type ListeningModel = { session: ModelSession; Tensor: TensorMaker };

/** Opens the listening model from a file: a path on a phone, a URL in the browser. */
export type OpenListeningModel = (file: string, threads?: number) => Promise<ListeningModel>;
