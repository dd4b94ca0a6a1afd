import { Subscribers } from '@/core/subscribers';

let requestedId: string | null = null;
const subscribers = new Subscribers();

/** Asks the listen side to open a playlist: at once if it is mounted, else when it mounts. */
export function requestPlaylistSheet(id: string) {
  requestedId = id;
  subscribers.notify();
}

/** Returns the requested playlist, and clears the request. */
export function takePlaylistRequest(): string | null {
  const id = requestedId;
  requestedId = null;
  return id;
}

export const onPlaylistRequest = subscribers.add;
