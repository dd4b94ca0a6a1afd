import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { interceptBrowserBack } from '@/src/platform/browser-back';

type Removal = { preventDefault: () => void; data: { action: object } };
type Navigation = {
  addListener: (event: 'beforeRemove', run: (removal: Removal) => void) => () => void;
  dispatch: (action: object) => void;
  isFocused: () => boolean;
};

/**
 * While `holds()` is true, asks before the user leaves the screen in any way. `leave` then continues to where they were
 * going. Asks only once at a time.
 */
export function useLeaveGuard(holds: () => boolean, ask: (leave: () => void) => Promise<unknown>) {
  const navigation = useNavigation<Navigation>();
  const asking = useRef(false);
  const hold = (leave: () => void) => {
    if (!holds()) return false;
    if (!asking.current) {
      asking.current = true;
      void ask(leave).finally(() => {
        asking.current = false;
      });
    }
    return true;
  };
  const removed = useEffectEvent((removal: Removal) => {
    if (hold(() => navigation.dispatch(removal.data.action))) removal.preventDefault();
  });
  // On a screen that covers this one, Back closes that screen.
  const wentBack = useEffectEvent((leave: () => void) => navigation.isFocused() && hold(leave));
  useEffect(() => navigation.addListener('beforeRemove', (removal) => removed(removal)), [navigation]);
  useEffect(() => interceptBrowserBack((leave) => wentBack(leave)), []);
}
