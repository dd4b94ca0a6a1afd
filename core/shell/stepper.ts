// The steps of sliders and of plus and minus buttons.

/** The value nearest to `wanted` that a slider or stepper can take: on the grid that starts at `min`, and within bounds. */
export function stepValue(wanted: number, min: number, max: number, step: number) {
  const nearest = step > 0 ? min + Math.round((wanted - min) / step) * step : wanted;
  const clean = Math.round(nearest * 1000) / 1000; // 0.2 + 0.1 leaves a tail
  return Math.min(max, Math.max(min, clean));
}

/** How long a button is held before it repeats. */
export const HOLD_START_MS = 350;
/** A range of more steps than this is long. */
const LONG_RANGE = 60;

export const isLongRange = (min: number, max: number, step = 1) => (max - min) / (step || 1) > LONG_RANGE;

/** The wait until the next step of a held button, and how many steps it moves: faster with time. */
export function holdPace(heldMs: number, long: boolean) {
  if (heldMs < 1500) return { everyMs: 120, stride: 1 };
  return { everyMs: 60, stride: long && heldMs >= 3000 ? 10 : 1 };
}
