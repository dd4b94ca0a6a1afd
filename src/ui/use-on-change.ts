import { type EffectCallback, useEffect, useLayoutEffect } from 'react';

/**
 * Runs an effect after the first render, and again whenever one of the values changes. Unlike `useEffect`, it may read
 * other props and state, without running again for them.
 */
export function useOnChange(values: readonly unknown[], effect: EffectCallback) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: `useEffectEvent` reads old props in a `memo` component.
  useEffect(effect, [...values]);
}

/** As `useOnChange`, but before the screen is painted. */
export function useLayoutOnChange(values: readonly unknown[], effect: EffectCallback) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useLayoutEffect(effect, [...values]);
}
