import { useRef, useSyncExternalStore } from 'react';
import { keepSame } from '@/src/ui/keep-same';

type Source<Value> = { read: () => Value; subscribe: (notify: () => void) => () => void };

/** Selects a part of the value, or all of it. Returns the same object until something in it changes. */
export type UsePart<Value> = {
  (): Value;
  <Part>(pick: (value: Value) => Part): Part;
};

export type Shared<Value> = Source<Value> & { set: (next: Value) => void; use: UsePart<Value> };

/** State that screens share. It is lost when the app closes. */
export function shared<Value>(first: Value): Shared<Value> {
  let value = first;
  const listeners = new Set<() => void>();
  const source: Source<Value> = {
    read: () => value,
    subscribe: (notify) => {
      listeners.add(notify);
      return () => listeners.delete(notify);
    },
  };
  return {
    ...source,
    set: (next) => {
      const before = value;
      value = keepSame(before, next);
      if (value !== before) for (const notify of [...listeners]) notify();
    },
    use: partsOf(source),
  };
}

export const partsOf = <Value>(source: Source<Value>): UsePart<Value> => usePart.bind(null, source) as never;

const whole = (value: unknown) => value;

function usePart({ subscribe, read }: Source<unknown>, pick = whole) {
  const last = useRef<unknown>(undefined);
  return useSyncExternalStore(subscribe, () => (last.current = keepSame(last.current, pick(read()))));
}
