import { log } from '@/core/document/log';
import { CORPUS_FILE, MODEL_FILE } from '@/core/listening/model';
import { NO_SESSION, NoTensor } from '@/core/listening/native/attachment';
import { nativeRecogniser } from '@/core/listening/native/recogniser';
import { buildTwinIndex } from '@/core/listening/twins';
import { bookOf } from '@/core/listening/word-book';
import { createZipformerSession, type ZipformerSessionOptions } from '@/recognition/session/create';
import type { SessionEvent } from '@/recognition/session/events';
import { files } from '@/src/platform/files';
import { listenerNative } from '@/src/platform/listener-native';
import { openListeningModel } from '@/src/platform/listening-model';
import { rest } from '@/src/platform/rest';
import { modelFile } from './model';

const NATIVE_THREADS = 2;

/** Opens the recogniser with the listening model: the phone's native one if it works, else the app's own. */
export async function openRecogniser(hear: (event: SessionEvent) => void) {
  const corpus = JSON.parse((await files.readWhole(modelFile(CORPUS_FILE))) ?? '');
  await rest();
  const twins = buildTwinIndex();
  const model = decodeURIComponent(files.address(modelFile(MODEL_FILE)).replace(/^file:\/\//, ''));
  const createSession = async (runtime: Pick<ZipformerSessionOptions, 'session' | 'Tensor'>) => {
    const options = { corpus, debug: true, structural: false, onEvent: hear };
    const session = await createZipformerSession({ ...options, ...runtime });
    do await rest();
    while (session.index.readOn());
    return session;
  };
  if (listenerNative) {
    try {
      await listenerNative.load(model, NATIVE_THREADS);
      const session = await createSession({ session: NO_SESSION, Tensor: NoTensor });
      return { book: bookOf(session.corpus), twins, ...nativeRecogniser(listenerNative, session) };
    } catch (error) {
      log('listener-native-unavailable', error);
    }
  }
  const session = await createSession(await openListeningModel(model));
  return { book: bookOf(session.corpus), twins, session };
}
