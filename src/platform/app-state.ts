import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

/** Whether the user sees the app right now. In the browser: its tab. */
export const inForeground = () => AppState.currentState === 'active';

/** Tells each time the app comes to the foreground (true) or leaves it, until the returned function is called. */
export function onForeground(notify: (active: boolean) => void): () => void {
  const changes = AppState.addEventListener('change', (state) => notify(state === 'active'));
  return () => changes.remove();
}

/** The same for a component. */
export const useForeground = () => useSyncExternalStore(onForeground, inForeground);

/** Runs whenever the user comes back to the app. */
export function useReturn(run: () => void) {
  const back = useEffectEvent(run);
  useEffect(() => onForeground((active) => active && back()), []);
}
