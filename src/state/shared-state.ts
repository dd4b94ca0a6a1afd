import { useRef, useSyncExternalStore } from 'react';
import { Subscribers } from '@/core/subscribers';
import { reuseUnchanged } from '@/src/ui/reuse-unchanged';

type Source<Value> = { read: () => Value; subscribe: (notify: () => void) => () => void };

/** Selects a part of the value, or all of it. Returns the same object until something in it changes. */
export type UseSelector<Value> = {
  (): Value;
  <Part>(selector: (value: Value) => Part): Part;
};

export type SharedState<Value> = Source<Value> & { set: (next: Value) => void; use: UseSelector<Value> };

/** State that screens share. It is lost when the app closes. */
export function createSharedState<Value>(first: Value): SharedState<Value> {
  let value = first;
  const subscribers = new Subscribers();
  const source: Source<Value> = {
    read: () => value,
    subscribe: subscribers.add,
  };
  return {
    ...source,
    set: (next) => {
      const before = value;
      value = reuseUnchanged(before, next);
      if (value !== before) subscribers.notify();
    },
    use: selectorHook(source),
  };
}

export const selectorHook = <Value>(source: Source<Value>): UseSelector<Value> =>
  useSelector.bind(null, source) as never;

const whole = (value: unknown) => value;

function useSelector({ subscribe, read }: Source<unknown>, selector = whole) {
  const last = useRef<unknown>(undefined);
  return useSyncExternalStore(
    subscribe,
    () => (last.current = reuseUnchanged(last.current, selector(read()))),
  );
}
