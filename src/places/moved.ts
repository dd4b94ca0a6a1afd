import { useSyncExternalStore } from 'react';
import type { Settings } from '@/core/document/document';
import type { PlaceMove } from '@/core/places/travel';
import type { SettingsWriter } from '@/src/state/settings-writer';

// The last move of this run, by the labels before and after. It is never stored.

let moved: PlaceMove | null = null;
const listeners = new Set<() => void>();

/** Saves what a journey changes and notes the move. False when the change was refused, or came too late. */
export function saveMove(
  update: SettingsWriter['update'],
  change: (now: Settings) => Settings,
  labels: PlaceMove,
): boolean {
  let changes = false;
  const saved = update((now) => {
    const next = change(now);
    changes = next !== now;
    return next;
  });
  if (!saved || !changes) return false;
  noteMoved(labels.from, labels.to);
  return true;
}

export const movedThisRun = (): PlaceMove | null => moved;

export const noteMoved = (from: string, to: string) => tell({ from, to });

export const useMovedThisRun = (): PlaceMove | null => useSyncExternalStore(subscribe, movedThisRun);

function tell(next: PlaceMove) {
  moved = next;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
