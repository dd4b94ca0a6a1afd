import { type EffectCallback, useEffect, useEffectEvent, useLayoutEffect } from 'react';

/**
 * Runs an effect after the first render, and again whenever one of the values changes. Unlike `useEffect`, it may read
 * other props and state, which are always the latest, without running again for them.
 */
export function useOnChange(values: readonly unknown[], effect: EffectCallback) {
  const latest = useEffectEvent(effect);
  useEffect(() => latest(), [...values]);
}

/** As `useOnChange`, but before the screen is painted. */
export function useLayoutOnChange(values: readonly unknown[], effect: EffectCallback) {
  const latest = useEffectEvent(effect);
  useLayoutEffect(() => latest(), [...values]);
}
