import { clamp } from '@/core/numbers';
// How the list of verses moves by itself. Lengths are in points, from the top of the screen unless said otherwise.

/** An ayah counts as shown while more than this much of it stands below the bar. */
export const TOP_AYAH_SHOWN = 8;

/** A surah with more ayahs than this has a fast scroller. */
export const SCROLLER_MIN_AYAHS = 12;

/** After the user has scrolled, the list follows what is heard again only when this has passed. */
export const FOLLOW_HAND_MS = 2500;

const FOLLOW_WORD_AT = 0.3;
const FOLLOW_SPARE = 0.75;
const MIN_BAND = 120;

export type VerticalSpan = { top: number; bottom: number };

/** Where to scroll to so that what is recited stands well within the band where one reads; null where it does. */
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
