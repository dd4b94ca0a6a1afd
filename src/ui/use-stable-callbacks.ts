import { useLayoutEffect, useMemo, useRef } from 'react';

type Callbacks = Record<string, ((...args: never[]) => void) | undefined>;

/**
 * Returns functions that never change their identity, and call the latest callbacks. So passing them to `memo`
 * components doesn't re-render those.
 */
export function useStableCallbacks<Given extends Callbacks>(callbacks: Given): Required<Given> {
  const latest = useRef(callbacks);
  useLayoutEffect(() => {
    latest.current = callbacks;
  });
  const names = Object.keys(callbacks).join();
  return useMemo(
    () =>
      Object.fromEntries(
        names.split(',').map((name) => [name, (...args: never[]) => latest.current[name]?.(...args)]),
      ) as Required<Given>,
    [names],
  );
}
