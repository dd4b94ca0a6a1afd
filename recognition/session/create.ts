import type { CorpusJson } from '../quran/corpus';
import { DEFAULT_ZIPFORMER_IO, type ModelIo } from '../sound/model-io';
import { type ModelRuntime, type ModelSession, type TensorMaker, ZipformerRunner } from '../sound/runner';
import { type SessionSettings, ZipformerSession } from './session';
import { displayQuranFromRaw, type VerseText, type VerseTexts } from './verse-texts';

type Loaded<Value> = Value | (() => Value | Promise<Value>);

export type ZipformerSessionOptions = SessionSettings & {
  /** The sounds of the whole Quran, which belong to the model. */
  readonly corpus: Loaded<CorpusJson>;
  /** The model, opened by the runtime, with the runtime's tensors. */
  readonly session?: ModelSession;
  readonly Tensor?: TensorMaker;
  /** Or the runtime itself and the model's bytes. */
  readonly runtime?: ModelRuntime;
  readonly model?: Loaded<Uint8Array | ArrayBuffer>;
  readonly executionProviders?: readonly string[];
  readonly io?: Loaded<ModelIo>;
  /** Texts of the verses, for the events. */
  readonly quran?: Loaded<VerseTexts | readonly VerseText[]>;
};

/** Makes a session that listens to recitations; it serves any number of them, one after the other. */
export async function createZipformerSession(options: ZipformerSessionOptions): Promise<ZipformerSession> {
  const { corpus, session, Tensor, runtime, model, executionProviders, io, quran, ...settings } = options;
  const modelIo = io ? await load(io) : DEFAULT_ZIPFORMER_IO;
  const sounds = await load(corpus);
  const verses = quran && (await load(quran));
  const texts = verses && ('getVerse' in verses ? verses : displayQuranFromRaw(verses));
  const runner = await openRunner(modelIo, options);
  return new ZipformerSession(runner, sounds, texts, settings);
}

async function openRunner(io: ModelIo, options: ZipformerSessionOptions) {
  const { session, Tensor, runtime, model, executionProviders } = options;
  if (session) {
    if (!Tensor) throw new Error("ZipformerSession: `session` also needs the runtime's `Tensor`");
    return new ZipformerRunner(session, io, Tensor);
  }
  if (!runtime || !model)
    throw new Error('ZipformerSession: give either `runtime` with `model`, or `session` with `Tensor`');
  const bytes = await load(model);
  const array = bytes instanceof ArrayBuffer ? new Uint8Array(bytes) : bytes;
  return ZipformerRunner.create(runtime, array, io, executionProviders);
}

const load = async <Value>(given: Loaded<Value>): Promise<Value> =>
  typeof given === 'function' ? (given as () => Value | Promise<Value>)() : given;
