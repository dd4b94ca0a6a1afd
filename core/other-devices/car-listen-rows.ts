import type { CarListenLists } from '@/core/car/lists';

/** Returns the playlists to show at a moment, with the one for now apart from the others. */
export function carListenRows({ forNow, own, ready }: CarListenLists, at: number) {
  const now = forNow.find(({ from, until }) => from <= at && at < until)?.playlist;
  return {
    forNow: ready.find(({ id }) => id === now) ?? null,
    own,
    ready: ready.filter(({ id }) => id !== now),
  };
}
