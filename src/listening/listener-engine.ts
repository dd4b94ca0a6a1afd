import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback, useState } from 'react';
import { Listener } from '@/core/listening/listener';
import { ListenerRunner, type ListenRequest } from '@/core/listening/listener-runner';
import { INITIAL_LISTENER_STATE, type ListenerState } from '@/core/listening/listener-state';
import { onForeground } from '@/src/platform/app-state';
import { useKeepAwake } from '@/src/platform/keep-awake';
import { microphone } from '@/src/platform/microphone';
import { quran } from '@/src/player/quran';
import { createSharedState, type SharedState } from '@/src/state/shared-state';
import { muteLiveRegions } from '@/src/ui/LiveRegion';
import { getModel, modelFiles } from './model';

// Lets one screen at a time listen to the user.

/** The state of the screen that is listening, or was last. */
let activeScreen: SharedState<ListenerState> | null = null;
const failure = createSharedState<ListenerState['error']>(undefined);
/** Why listening failed on the current screen, or undefined. */
export const useListeningFailure = () => failure.use();

const listener = new Listener({
  open: async (hear) => (await import('./open-recogniser')).openRecogniser(hear), // loads the code with the model
  now: Date.now,
  notify: (state) => {
    activeScreen?.set(state);
    failure.set(state.error);
    muteLiveRegions(state.phase === 'listening');
  },
});
const runner = new ListenerRunner(listener, microphone, () => quran.stop());
onForeground((shown) => runner.setAppShown(shown));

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
