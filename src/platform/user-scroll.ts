import { onForeground } from './app-state';
import type { UserScrollProps } from './user-scroll.types';

/** Notifies the list that the user drags. */
let notifyHeld: ((holds: boolean) => void) | null = null;
function release() {
  notifyHeld?.(false);
  notifyHeld = null;
}

// Android can take the finger away, as for its swipe home. The list then never tells that the drag has ended, but it has
// when the user leaves the app or touches a list again.
onForeground(release);

export const userScrollProps = ((notify) => ({
  onTouchStart: release,
  onScrollBeginDrag: () => {
    notifyHeld = notify;
    notify(true);
  },
  onScrollEndDrag: release,
})) satisfies UserScrollProps;
