import { useSyncExternalStore } from 'react';

let width: number | null = null;
const listeners = new Set<() => void>();

/** Sets the width of the Quran tab's list while a reader is open beside it, else null. */
export function setPaneList(next: number | null) {
  if (next === width) return;
  width = next;
  for (const notify of [...listeners]) notify();
}

function subscribe(notify: () => void) {
  listeners.add(notify);
  return () => listeners.delete(notify);
}

export const usePaneList = (): number | null => useSyncExternalStore(subscribe, () => width);
