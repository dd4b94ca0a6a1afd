let asked: string | null = null;
const listeners = new Set<() => void>();

/** Asks the listen side to open a playlist: at once when it is there, else when it comes. */
export function requestPlaylistSheet(id: string) {
  asked = id;
  for (const notify of [...listeners]) notify();
}

/** The playlist that was asked for; it is told once. */
export function takePlaylistRequest(): string | null {
  const id = asked;
  asked = null;
  return id;
}

export function onPlaylistRequest(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
