import type { SystemMove } from '@/core/player/follower';

type Listener = (move: SystemMove) => void;

const listeners = new Set<Listener>();

/** Told when something outside the app has stopped or started the recitation. */
export function onSystemMove(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const systemMoved = (move: SystemMove) => {
  for (const listener of [...listeners]) listener(move);
};
