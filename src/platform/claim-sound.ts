let stopCurrent: (() => void) | null = null;

/**
 * Call this when a sound starts: it stops the previous one. Pass the same `stop` function when the same sound starts
 * again.
 */
export function claimSound(stop: () => void) {
  const before = stopCurrent;
  stopCurrent = stop;
  if (before !== stop) before?.();
}
