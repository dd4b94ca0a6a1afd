import { useEffect, useLayoutEffect, useState } from 'react';
import type { ViewProps } from 'react-native';

const SETTLES_MS = 350;

/**
 * Props for a view that ignores taps for a moment after `what` has changed: the second tap of a double tap would press
 * what has come under the finger. Ignores them at first as well, unless the view is `settledAtFirst`. Drags, mice, keys
 * and screen readers aren't held up.
 */
export function useSecondTapGuard(what: string, settledAtFirst = false): ViewProps {
  const [guard] = useState(() => makeGuard(settledAtFirst ? what : null));
  useLayoutEffect(() => guard.show(what), [guard, what]);
  return guard.props;
}

/**
 * False for a moment after `what` has changed. For the few questions and steps that a double click or the Back button
 * must not answer either: disable them meanwhile.
 */
export function useSettled(what: string): boolean {
  const [settled, setSettled] = useState<string>();
  useEffect(() => {
    const soon = setTimeout(() => setSettled(what), SETTLES_MS);
    return () => clearTimeout(soon);
  }, [what]);
  return settled === what;
}

function makeGuard(first: string | null) {
  let shown = first;
  let changedAt = Number.NEGATIVE_INFINITY;
  const ignores = () => performance.now() - changedAt < SETTLES_MS;
  let beganIgnored = false;
  const props: ViewProps = {
    onTouchStart: () => {
      beganIgnored = ignores();
    },
    // Keeps the touch from all buttons. The view doesn't take it either: Android would then not let the user scroll.
    onStartShouldSetResponderCapture: (event) => {
      const byMouse = 'type' in event.nativeEvent && event.nativeEvent.type === 'mousedown';
      if (ignores() && !byMouse) event.stopPropagation();
      return false;
    },
    // Cancels the browser's click, and tells `Tap`, which listens to the touch itself.
    onTouchEndCapture: (event) => {
      if ((beganIgnored || ignores()) && event.cancelable !== false) event.preventDefault();
    },
  };
  return {
    props,
    show: (what: string) => {
      if (what === shown) return;
      shown = what;
      const changed = () => {
        changedAt = performance.now();
      };
      changed();
      setTimeout(changed); // a slow phone that is still busy with the change answers the second tap late
    },
  };
}
