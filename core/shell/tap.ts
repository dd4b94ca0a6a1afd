// Tells a tap from a drag or a long press, and ignores a repeated one.

/** A touch that moved this far on either axis is a drag. */
const TAP_SLOP = 12;
/** A touch held this long is a hold. */
const TAP_MS = 600;
/** A button answers once in this time, also if several events report the same tap. */
const TAP_ONCE_MS = 400;

export type TouchPoint = { x: number; y: number; at: number };

export const isTap = (start: TouchPoint | null, end: TouchPoint) =>
  start !== null &&
  end.at - start.at < TAP_MS &&
  Math.abs(end.x - start.x) < TAP_SLOP &&
  Math.abs(end.y - start.y) < TAP_SLOP;

/** Returns a function that is true for the first of several calls in quick succession. */
export function onceGate() {
  let last = Number.NEGATIVE_INFINITY;
  return (now: number) => {
    if (now - last < TAP_ONCE_MS) return false;
    last = now;
    return true;
  };
}
