import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

type Removal = { preventDefault: () => void; data: { action: object } };
type Navigation = {
  addListener: (event: 'beforeRemove', run: (removal: Removal) => void) => () => void;
  dispatch: (action: object) => void;
};

/**
 * Holds a screen back that is about to be left, by whatever way, while `holds` says so. `leave` then goes on to where the
 * user was going, if they want that.
 */
export function useLeaveGuard(holds: () => boolean, ask: (leave: () => void) => void) {
  const navigation = useNavigation<Navigation>();
  const removed = useEffectEvent((removal: Removal) => {
    if (!holds()) return;
    removal.preventDefault();
    ask(() => navigation.dispatch(removal.data.action));
  });
  useEffect(() => navigation.addListener('beforeRemove', (removal) => removed(removal)), [navigation]);
}
