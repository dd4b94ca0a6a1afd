import type { Settings } from '@/core/document/document';
import type { PlaceMove } from '@/core/places/travel';
import { settings } from '@/src/state/settings';
import { createSharedState } from '@/src/state/shared-state';

/** The last move since the app has started, by the labels of the place before and after. */
export const movedThisRun = createSharedState<PlaceMove | null>(null);

/** Saves a move of the place and records it. False if it wasn't saved, or came too late. */
export function saveMove(change: (now: Settings) => Settings, move: PlaceMove): boolean {
  let changes = false;
  const saved = settings.update((now) => {
    const next = change(now);
    changes = next !== now;
    return next;
  });
  if (!saved || !changes) return false;
  movedThisRun.set(move);
  return true;
}
