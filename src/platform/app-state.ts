import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

/** Whether the app is in the foreground. In the browser: its tab. */
export const isInForeground = () => AppState.currentState === 'active';

/** Notifies when the app enters (true) or leaves the foreground. Returns a function that stops this. */
export function onForeground(notify: (active: boolean) => void): () => void {
  const changes = AppState.addEventListener('change', (state) => notify(state === 'active'));
  return () => changes.remove();
}

export const useIsInForeground = () => useSyncExternalStore(onForeground, isInForeground);

/** Calls `run` each time the user comes back to the app. */
export function useOnAppReturn(run: () => void) {
  const back = useEffectEvent(run);
  useEffect(() => onForeground((active) => active && back()), []);
}
