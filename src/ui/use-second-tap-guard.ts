import { useLayoutEffect, useState } from 'react';
import type { ViewProps } from 'react-native';
import { ignoreTapsProps } from '@/src/platform/ignore-taps';

const SETTLES_MS = 350;

/**
 * Props for a view that ignores taps for a moment after `what` has changed: the second tap of a double tap would press
 * what has come under the finger. Ignores them at first as well, unless the view is `settledAtFirst`. Where a mouse or
 * the Back button can press twice too, use `useDoubleTapGuard`.
 */
export function useSecondTapGuard(what: string, settledAtFirst = false): ViewProps {
  const [guard] = useState(() => makeGuard(settledAtFirst ? what : null));
  useLayoutEffect(() => guard.show(what), [guard, what]);
  return guard.props;
}

function makeGuard(first: string | null) {
  let shown = first;
  let changedAt = Number.NEGATIVE_INFINITY;
  return {
    props: ignoreTapsProps(() => performance.now() - changedAt < SETTLES_MS),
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
