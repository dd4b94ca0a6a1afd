// Searches the largest text size at which a flowing page fits its frame. Only a drawn page shows whether it fits, so
// the search says which size to draw next.

export type FitSearch = {
  cap: number;
  /** The largest size known to fit, and the smallest known not to. */
  lo: number;
  hi: number;
  probe: number;
  /** The next step while only one of the two is known. */
  stride: number;
  fitted: boolean;
  failed: boolean;
  done: boolean;
};

export const FIT_MIN = 12;
export const FIT_PRECISION = 0.25;
const FIRST_STRIDE = 0.75;

/** Begins at the guess; without a good one at the cap, which most short pages fit. */
export function fitStart(cap: number, guess?: number): FitSearch {
  const guessed = guess !== undefined && guess > FIT_MIN && guess < cap;
  return {
    cap,
    lo: FIT_MIN,
    hi: cap,
    probe: guessed ? guess : cap,
    stride: FIRST_STRIDE,
    fitted: !guessed,
    failed: false,
    done: false,
  };
}

export function fitNext(search: FitSearch, fits: boolean): FitSearch {
  if (search.done) return search;
  const { cap, probe, stride } = search;
  const now = fits ? { ...search, lo: probe, fitted: true } : { ...search, hi: probe, failed: true };
  const { lo, hi } = now;
  if (fits && probe >= cap) return { ...now, done: true };
  if (!fits && probe <= FIT_MIN) return { ...now, lo: FIT_MIN, done: true };
  if (now.fitted && now.failed)
    return hi - lo <= FIT_PRECISION ? { ...now, probe: lo, done: true } : { ...now, probe: (lo + hi) / 2 };
  const next = now.fitted ? Math.min(cap, lo + stride) : Math.max(FIT_MIN, hi - stride);
  return { ...now, probe: next, stride: 2 * stride };
}

/** A search that has ended at a size. */
export const fitFound = (size: number): FitSearch => ({
  cap: size,
  lo: size,
  hi: size,
  probe: size,
  stride: 0,
  fitted: true,
  failed: true,
  done: true,
});

export const fitSize = ({ done, fitted, lo, probe }: FitSearch) => (done ? (fitted ? lo : FIT_MIN) : probe);
