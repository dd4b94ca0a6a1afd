import type { ModelSession, TensorMaker } from '@/recognition/sound/runner';

export type ListeningModel = { session: ModelSession; Tensor: TensorMaker };

/** Opens the listening model from its file: a path on a phone, an address in the browser. */
export type OpenListeningModel = (file: string, threads?: number) => Promise<ListeningModel>;
