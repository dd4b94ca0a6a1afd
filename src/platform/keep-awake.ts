import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { useEffect, useId } from 'react';

/** Keeps the screen on while `on`. */
export function useKeepAwake(on = true) {
  const tag = useId();
  useEffect(() => {
    if (!on) return;
    const lit = activateKeepAwakeAsync(tag).catch(() => {}); // a browser in the background refuses
    return () => {
      lit.then(() => deactivateKeepAwake(tag)).catch(() => {});
    };
  }, [on, tag]);
}
