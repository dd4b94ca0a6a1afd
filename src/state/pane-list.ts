import { useSyncExternalStore } from 'react';

let width: number | null = null;
const listeners = new Set<() => void>();

/** The width of the Quran tab's list column while a reader stands beside it, else null. */
export function setPaneList(next: number | null) {
  if (next === width) return;
  width = next;
  for (const tell of [...listeners]) tell();
}

function subscribe(tell: () => void) {
  listeners.add(tell);
  return () => listeners.delete(tell);
}

export const usePaneList = (): number | null => useSyncExternalStore(subscribe, () => width);
