let requestedId: string | null = null;
const listeners = new Set<() => void>();

/** Asks the listen side to open a playlist: at once if it is mounted, else when it mounts. */
export function requestPlaylistSheet(id: string) {
  requestedId = id;
  for (const notify of [...listeners]) notify();
}

/** Returns the requested playlist, and clears the request. */
export function takePlaylistRequest(): string | null {
  const id = requestedId;
  requestedId = null;
  return id;
}

export function onPlaylistRequest(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
