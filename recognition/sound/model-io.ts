import { FBANK_BINS, ZIPFORMER_HOP, ZIPFORMER_T, ZIPFORMER_VOCAB } from '../config';

type TensorInfo = {
  readonly name: string;
  readonly dims: readonly number[];
  readonly dtype: 'float32' | 'int64';
  readonly optional?: boolean;
};

/** What a listening model takes and gives. All inputs but "x" are its memory, given back as "new_" outputs. */
export type ModelIo = {
  readonly model: string;
  /** Feature frames in a run, and how many of them the next run leaves behind. */
  readonly T: number;
  readonly hop: number;
  readonly featureDim: number;
  readonly vocabSize: number;
  /** The output that carries the inner frames, where the model gives them. */
  readonly encoderFrames?: string;
  readonly inputs: readonly TensorInfo[];
  readonly outputs: readonly TensorInfo[];
};

/** Frames that a layer remembers, and the widths of what it keeps of each. */
const LAYERS = [
  { layers: [0, 1], memory: 256, key: 128, nonlinear: 144, value: 48, width: 192, reach: 15 },
  { layers: [2, 3, 14, 15], memory: 128, key: 128, nonlinear: 192, value: 48, width: 256, reach: 15 },
  { layers: [4, 5, 6, 11, 12, 13], memory: 64, key: 128, nonlinear: 288, value: 48, width: 384, reach: 7 },
  { layers: [7, 8, 9, 10], memory: 32, key: 256, nonlinear: 384, value: 96, width: 512, reach: 7 },
];

const layerStates = LAYERS.flatMap(({ layers, memory, key, nonlinear, value, width, reach }) =>
  layers.map((layer) => ({
    layer,
    states: {
      cached_key: [memory, 1, key],
      cached_nonlin_attn: [1, 1, memory, nonlinear],
      cached_val1: [memory, 1, value],
      cached_val2: [memory, 1, value],
      cached_conv1: [1, width, reach],
      cached_conv2: [1, width, reach],
    },
  })),
).sort((one, other) => one.layer - other.layer);

const states: TensorInfo[] = [
  ...layerStates.flatMap(({ layer, states }) =>
    Object.entries(states).map(([kind, dims]) => ({
      name: `${kind}_${layer}`,
      dims,
      dtype: 'float32' as const,
    })),
  ),
  { name: 'embed_states', dims: [1, 128, 3, 19], dtype: 'float32' },
  { name: 'processed_lens', dims: [1], dtype: 'int64' },
];

const ENCODER = '/Transpose_226_output_0';

export const DEFAULT_ZIPFORMER_IO: ModelIo = {
  model: 'model.onnx',
  T: ZIPFORMER_T,
  hop: ZIPFORMER_HOP,
  featureDim: FBANK_BINS,
  vocabSize: ZIPFORMER_VOCAB,
  encoderFrames: ENCODER,
  inputs: [{ name: 'x', dims: [1, ZIPFORMER_T, FBANK_BINS], dtype: 'float32' }, ...states],
  outputs: [
    { name: 'log_probs', dims: [1, 12, ZIPFORMER_VOCAB], dtype: 'float32' },
    { name: ENCODER, dims: [1, 12, 512], dtype: 'float32', optional: true },
    ...states.map((state) => ({ ...state, name: `new_${state.name}` })),
  ],
};
