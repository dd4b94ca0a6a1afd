import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback, useState } from 'react';
import { log } from '@/core/document/log';
import { Listener } from '@/core/listening/listener';
import { ListenerRunner, type ListenRequest } from '@/core/listening/listener-runner';
import { INITIAL_LISTENER_STATE, type ListenerState } from '@/core/listening/listener-state';
import { CORPUS_FILE, MODEL_FILE } from '@/core/listening/model';
import { NO_SESSION, NoTensor } from '@/core/listening/native/attachment';
import { nativeRecogniser } from '@/core/listening/native/recogniser';
import { bookOf } from '@/core/listening/word-book';
import type { ZipformerSessionOptions } from '@/recognition/session/create';
import type { SessionEvent } from '@/recognition/session/events';
import { files } from '@/src/platform/files';
import { useKeepAwake } from '@/src/platform/keep-awake';
import { listenerNative } from '@/src/platform/listener-native';
import { openListeningModel } from '@/src/platform/listening-model';
import { microphone } from '@/src/platform/microphone';
import { rest } from '@/src/platform/rest';
import { quran } from '@/src/player/quran';
import { createSharedState, type SharedState } from '@/src/state/shared-state';
import { muteLiveRegions } from '@/src/ui/LiveRegion';
import { getModel, modelFile, modelFiles } from './model';

// Lets one screen at a time listen to the user.

const NATIVE_THREADS = 2;

/** The state of the screen that is listening, or was last. */
let activeScreen: SharedState<ListenerState> | null = null;
const failure = createSharedState<ListenerState['error']>(undefined);
/** Why listening failed on the current screen, or undefined. */
export const useListeningFailure = () => failure.use();

const listener = new Listener({
  open: openRecogniser,
  now: Date.now,
  notify: (state) => {
    activeScreen?.set(state);
    failure.set(state.error);
    muteLiveRegions(state.phase === 'listening');
  },
});
const runner = new ListenerRunner(listener, microphone, () => quran.stop());

async function openRecogniser(hear: (event: SessionEvent) => void) {
  const { createZipformerSession } = await import('@/recognition/session/create');
  const { buildTwinIndex } = await import('@/core/listening/twins');
  const corpus = JSON.parse((await files.readWhole(modelFile(CORPUS_FILE))) ?? '');
  await rest();
  const known = { book: bookOf(corpus), twins: buildTwinIndex() };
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
      return { ...known, ...nativeRecogniser(listenerNative, session) };
    } catch (error) {
      log('listener-native-unavailable', error);
    }
  }
  return { ...known, session: await createSession(await openListeningModel(model)) };
}

/** The listener for one screen. Starting it stops the previous screen's. */
function listenerEngine(isShown: () => boolean) {
  const state = createSharedState(INITIAL_LISTENER_STATE);
  const isActive = () => activeScreen === state;
  return {
    read: state.read,
    use: state.use,
    /** Called with every state, also those that change too fast to be rendered. */
    subscribe: state.subscribe,
    /** Returns "left" while another screen is shown: the microphone must not turn on behind it. */
    start: async (wanted: ListenRequest) => {
      if (!isShown()) return 'left';
      if (activeScreen && !isActive())
        activeScreen.set({ ...activeScreen.read(), phase: 'stopped', prompt: null, stalled: false });
      activeScreen = state;
      return runner.start(wanted);
    },
    setPassage: (passage: ListenRequest['passage']) => {
      if (isActive()) listener.setPassage(passage);
    },
    pause: () => {
      if (isActive()) runner.pause();
    },
    resume: () => {
      if (isActive()) void runner.resume();
    },
    stop: async () => {
      if (isActive()) await runner.stop();
    },
  };
}

export type ListenerEngine = ReturnType<typeof listenerEngine>;

/** Listens only while the screen is shown. Stops when it is left or covered by another. */
export function useListenerEngine(): ListenerEngine {
  const navigation = useNavigation();
  const [own] = useState(() => listenerEngine(() => navigation.isFocused()));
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
  void runner.stop().then(() => listener.unload());
  modelFiles.remove();
}

export function getModelAgain() {
  removeModel();
  void getModel();
}
