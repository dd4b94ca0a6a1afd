import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { log } from '@/core/document/log';
import { Ear, type Wanted } from '@/core/listening/ear';
import { INITIAL_LISTENER_STATE, Listener, type ListenerState } from '@/core/listening/listener';
import { CORPUS_FILE, MODEL_FILE } from '@/core/listening/model';
import { NO_SESSION, NoTensor } from '@/core/listening/native/attachment';
import { nativeEars } from '@/core/listening/native/ears';
import { buildTwinIndex } from '@/core/listening/twins';
import { bookOf } from '@/core/listening/word-book';
import type { SessionEvent } from '@/recognition/session/events';
import { files } from '@/src/platform/files';
import { useKeepAwake } from '@/src/platform/keep-awake';
import { listenerNative } from '@/src/platform/listener-native';
import { openListeningModel } from '@/src/platform/listening-model';
import { microphone } from '@/src/platform/microphone';
import { quran } from '@/src/player/quran';
import { type Shared, shared } from '@/src/state/shared';
import { hush } from '@/src/ui/Told';
import { getModel, modelFile, modelFiles } from './model';

const NATIVE_THREADS = 2;

/** The screen that listens, or did last. */
let owner: Shared<ListenerState> | null = null;
const failure = shared<ListenerState['error']>(undefined);
/** What keeps the screen in front from hearing. */
export const useEarFailure = () => failure.use();

const listener = new Listener({
  open: openEars,
  now: Date.now,
  notify: (state) => {
    owner?.set(state);
    failure.set(state.error);
    hush(state.phase === 'listening');
  },
});
const ear = new Ear(listener, microphone, () => quran.stop());

async function openEars(hear: (event: SessionEvent) => void) {
  const { createZipformerSession } = await import('@/recognition/session/create');
  const corpus = JSON.parse((await files.readWhole(modelFile(CORPUS_FILE))) ?? '');
  const book = bookOf(corpus);
  const known = { book, twins: buildTwinIndex(book) };
  const model = decodeURIComponent(files.address(modelFile(MODEL_FILE)).replace(/^file:\/\//, ''));
  const options = { corpus, debug: true, structural: false, onEvent: hear };
  if (listenerNative) {
    try {
      await listenerNative.load(model, NATIVE_THREADS);
      const session = await createZipformerSession({ ...options, session: NO_SESSION, Tensor: NoTensor });
      return { ...known, ...nativeEars(listenerNative, session) };
    } catch (error) {
      log('listener-native-unavailable', error);
    }
  }
  const opened = await openListeningModel(model);
  return { ...known, session: await createZipformerSession({ ...options, ...opened }) };
}

/** The microphone for one screen. Whoever starts takes it from the one before. */
function listenerEngine() {
  const state = shared(INITIAL_LISTENER_STATE);
  const mine = () => owner === state;
  return {
    read: state.read,
    use: state.use,
    /** Tells every state, also those that follow each other too fast to be drawn. */
    subscribe: state.subscribe,
    start: (wanted: Wanted) => {
      if (owner && !mine()) owner.set({ ...owner.read(), phase: 'stopped', prompt: null, stalled: false });
      owner = state;
      return ear.start(wanted);
    },
    setPassage: (passage: Wanted['passage']) => {
      if (mine()) listener.setPassage(passage);
    },
    pause: () => {
      if (mine()) ear.pause();
    },
    resume: () => {
      if (mine()) void ear.resume();
    },
    stop: async () => {
      if (mine()) await ear.stop();
    },
  };
}

export type ListenerEngine = ReturnType<typeof listenerEngine>;

/** Falls silent when its screen is left or covered by another, whatever it was doing. */
export function useListenerEngine(): ListenerEngine {
  const [own] = useState(listenerEngine);
  useFocusEffect(
    useCallback(() => {
      failure.set(undefined);
      return () => void own.stop();
    }, [own]),
  );
  useKeepAwake(own.use(({ phase }) => phase === 'listening'));
  return own;
}

export function removeModel() {
  void ear.stop().then(() => listener.unload());
  modelFiles.remove();
}

export function getModelAgain() {
  removeModel();
  void getModel();
}
