import { clamp } from '@/core/numbers';

// How the list of verses follows the recitation. Lengths are in points, and places are counted from the top of the
// screen unless a comment says otherwise.

/** An ayah counts as shown if more than this much of it is visible below the bar. */
export const TOP_AYAH_SHOWN = 8;

/** A surah with more ayahs than this has a fast scroller. */
export const SCROLLER_MIN_AYAHS = 12;

/** After the user has scrolled, the list doesn't follow the recitation for this long. */
export const FOLLOW_HAND_MS = 2500;

const FOLLOW_WORD_AT = 0.3;
const FOLLOW_SPARE = 0.75;
const MIN_BAND = 120;

export type VerticalSpan = { top: number; bottom: number };

/** The offset to scroll to, so that the recited line `lit` is well inside the visible `band`. Null if it already is. */
export function followOffset(lit: VerticalSpan, band: VerticalSpan, offset: number): number | null {
  const height = band.bottom - band.top;
  if (height < MIN_BAND || lit.bottom <= lit.top) return null;
  const span = Math.min(lit.bottom - lit.top, height / 2);
  const stands = lit.top >= band.top + 2 && lit.top + span <= band.bottom - FOLLOW_SPARE * span;
  return stands ? null : Math.max(0, offset + lit.top - (band.top + FOLLOW_WORD_AT * height));
}

/** The ayah at a share of the scroller's track. */
export const scrollerAyah = (share: number, count: number) =>
  1 + Math.round(clamp(share, 0, 1) * (count - 1));

export const scrollerFraction = (ayah: number, count: number) =>
  count > 1 ? clamp((ayah - 1) / (count - 1), 0, 1) : 0;
