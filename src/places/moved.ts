import { useSyncExternalStore } from 'react';
import type { PlaceMove } from '@/core/places/travel';

// The last move of this run, by the labels before and after. It is never stored.

let moved: PlaceMove | null = null;
const listeners = new Set<() => void>();

export const movedThisRun = (): PlaceMove | null => moved;

export const noteMoved = (from: string, to: string) => tell({ from, to });

export const forgetMoved = () => tell(null);

export const useMovedThisRun = (): PlaceMove | null => useSyncExternalStore(subscribe, movedThisRun);

function tell(next: PlaceMove | null) {
  moved = next;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
