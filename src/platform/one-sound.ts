let silence: (() => void) | null = null;

/**
 * The app has one voice: whoever begins to sound says so here, and how to be silenced, and the sound before it ends.
 * The same function is the same sound.
 */
export function soundBegins(stop: () => void) {
  const before = silence;
  silence = stop;
  if (before !== stop) before?.();
}
