import { type DependencyList, useMemo } from 'react';

/** Returns the same value until one of the inputs changes, and then the latest one. */
export function useStableValue<Value>(value: Value, inputs: DependencyList): Value {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names what the value depends on
  return useMemo(() => value, inputs);
}
