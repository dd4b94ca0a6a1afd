import type { PlaylistPart } from '@/core/document/reading';
import { clamp } from '@/core/numbers';
import { SURAHS } from '@/core/quran/surahs';
import { type Portion, pageOf } from '@/core/quran/units';
import { foldDigits } from '@/core/text/fold';
import type { I18n } from '@/core/text/i18n';
import { withFrom, withTo } from './repeat';

// Which ayahs of a surah are meant: all of them, or those from one to another.

/** `from` and `to` are kept while the whole surah is chosen. */
export type RangeChoice = Portion & { whole: boolean };
export type RangeEdge = 'from' | 'to';
/** The text in an edge's field while the user types there. */
export type RangeTyping = { edge: RangeEdge; typed: string };

export const ayahsOf = (surah: number) => SURAHS[surah - 1]?.ayahs ?? 1;

export const clampAyah = (ayah: number, count: number) => clamp(Math.round(ayah), 1, Math.max(1, count));

/** Starts with the whole surah, or with one ayah of it. */
export function rangeOpening(surah: number, ayah = 0): RangeChoice {
  const count = ayahsOf(surah);
  if (!ayah) return { surah, from: 1, to: count, whole: true };
  const at = clampAyah(ayah, count);
  return { surah, from: at, to: at, whole: false };
}

export const rangePart = ({ surah, from, to, whole }: RangeChoice): PlaylistPart =>
  whole ? { surah, from: 1, to: ayahsOf(surah) } : { surah, from, to };

/** Moves one edge, and the other one with it where they would cross. */
export function withEdge(choice: RangeChoice, edge: RangeEdge, ayah: number): RangeChoice {
  const at = clampAyah(ayah, ayahsOf(choice.surah));
  const moved = edge === 'from' ? withFrom(choice, at) : withTo(choice, at);
  return { ...moved, whole: choice.whole };
}

/** Reads a typed number in any script's digits. Null if it isn't one. */
export function readAyahEntry(typed: string): number | null {
  const digits = foldDigits(typed).trim();
  return /^\d{1,4}$/.test(digits) ? Number(digits) : null;
}

/** The choice as it will be once the typing ends. */
export function withTyped(choice: RangeChoice, typing: RangeTyping | null): RangeChoice {
  const ayah = typing && readAyahEntry(typing.typed);
  return typing && ayah !== null ? withEdge(choice, typing.edge, ayah) : choice;
}

/** The pages of its first and its last ayah. */
export const rangePages = ({ surah, from, to }: Portion) => ({
  from: pageOf(surah, from),
  to: pageOf(surah, to),
});

export function rangeSummary(range: Portion, { t, number, count }: I18n) {
  const { from: first, to: last } = rangePages(range);
  return {
    count: count('ayah', range.to - range.from + 1),
    pages:
      first === last
        ? t('player.list.range.page', { page: number(first) })
        : t('player.list.range.pages', { from: number(first), to: number(last) }),
  };
}

const TILE_NUMBER_SIZE = 34;
const TILE_NUMBER_LEAST = 26;
/** A digit's width, as a share of the font size. */
const DIGIT = 0.513;
/** The room for each number, without the sheet's edges, the gap, the tile's own edges and its step buttons. */
const tileNumberRoom = (width: number) => (width - 40 - 10) / 2 - 14 - 88 - 6;

/** Returns the font size of the two numbers beside each other, or null if they don't fit. */
export function tileNumberSize(width: number, fontScale: number, digits: number): number | null {
  const share = digits * DIGIT * Math.max(1, fontScale);
  if (fontScale >= 1.3 || width < 340 || tileNumberRoom(width) < share * TILE_NUMBER_LEAST) return null;
  return Math.min(TILE_NUMBER_SIZE, Math.floor(tileNumberRoom(width) / share));
}
