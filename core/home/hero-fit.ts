import type { TextPart } from '@/core/text/i18n';

// Keeps the home's hero readable at every text size, and decides what a low screen hides.

/** How far the worlds' texts follow the phone's text size, on an upright and on a low stage. */
export const UPRIGHT_TEXT_CAP = 1.5;
export const COMPACT_TEXT_CAP = 1.15;
/** From this text size on the countdown needs the room of the lines at its sides. */
export const LINE_RULES_MAX_SCALE = 1.5;
/** The usual height of the home's bar at the top. */
export const CHROME_USUAL = 46;
/** What a low stage hides, in this order. */
export const COMPACT_GIVES_WAY = ['place', 'extra', 'label', 'line', 'rail'] as const;
type CompactRow = (typeof COMPACT_GIVES_WAY)[number];

/**
 * What an upright stage hides, in this order. It starts with what comes after the next prayer, which the rail shows
 * too.
 */
export const UPRIGHT_GIVES_WAY = ['extra', 'chips', 'place', 'label', 'line', 'rail'] as const;
type UprightRow = (typeof UPRIGHT_GIVES_WAY)[number];
type UprightShow = Record<UprightRow, boolean>;
/** Heights of the parts, without the gaps between them. */
type UprightHeights = Record<UprightRow | 'name' | 'times', number>;

/**
 * The smallest and the largest gaps in an upright hero: below the place, or the chips if there are any, below the
 * label, and above the other lines and the rail.
 */
const HERO_GAPS = {
  place: [8, 26],
  chips: [8, 22],
  label: [3, 14],
  times: [6, 18],
  line: [5, 14],
  extra: [2, 10],
  rail: [4, 20],
} as const;
const TABLET_GAPS = { ...HERO_GAPS, label: [3, 16], line: [5, 26] } as const;
type HeroGap = keyof typeof HERO_GAPS;

/** Heights of the parts, each with its gap. `lineUnder` is the countdown where it stands under the name. */
export type CompactHeights = Record<CompactRow | 'name' | 'times' | 'lineUnder', number>;
/** The name and the times always show. */
export type CompactShow = Record<CompactRow | 'lineUnderName', boolean>;

export const lineRulesShow = (line: { fontScale: number; textSize: number; wrapped: boolean }) =>
  !line.wrapped && line.fontScale * line.textSize < LINE_RULES_MAX_SCALE;

/** The words of a countdown without its digits: they stay the same from minute to minute. */
export const lineWordsKey = (parts: readonly TextPart[]) =>
  parts
    .map(({ text }) => text)
    .join('')
    .replace(/\d/g, '');

/** The inset at the end of a column for a sign that reaches out of it. */
export const signHangEnd = (box: number, inset: number) => inset - box;

/** How far the stage moves down under a bar that large text has made taller. */
export const dotsDrop = (chromeHeight: number) => Math.max(0, Math.ceil(chromeHeight - CHROME_USUAL));

/** The fixed height of a text of one line. */
export const fittedLineBox = (lineHeight: number, scale: number) => Math.ceil(lineHeight * scale) + 1;

/** The height for the hero's times, on two lines. It is the same for begin and iqamah as for the steps of a fast. */
export const timesRoom = (scale: number, tablet = false) => 6 + (tablet ? 66 : 52) * Math.max(1, scale);

/** Estimates the heights of the parts until they are measured. */
export function compactGuess(hero: {
  fontScale: number;
  textSize: number;
  chips: boolean;
  extra: boolean;
}): Omit<CompactHeights, 'rail'> {
  const scale = Math.min(COMPACT_TEXT_CAP, Math.max(1, hero.fontScale));
  const line = fittedLineBox(26 * hero.textSize, scale);
  return {
    place: Math.max(27 * scale, hero.chips ? 14 + 17 * scale : 0) + 8,
    label: 15 * scale + 2,
    name: fittedLineBox(46, scale),
    extra: hero.extra ? 8 + fittedLineBox(20 * hero.textSize, scale) : 0,
    times: timesRoom(scale),
    line: 8 + line,
    lineUnder: 4 + line,
  };
}

/** Two columns, the name's and the times', between the row of the place and the rail. */
export function compactHeight(heights: CompactHeights, show: CompactShow): number {
  const of = (part: CompactRow) => (show[part] ? heights[part] : 0);
  const lineUnder = show.line && show.lineUnderName ? heights.lineUnder : 0;
  const left = of('label') + heights.name + of('extra') + lineUnder;
  const right = heights.times + (show.lineUnderName ? 0 : of('line'));
  return of('place') + Math.max(left, right) + of('rail');
}

/** Hides rows until the rest fits, then brings back those that still find room. */
export function compactFit(room: number, heights: CompactHeights): CompactShow {
  const all = { place: true, extra: heights.extra > 0, label: true, line: true, rail: true };
  return hideUntilFits<CompactRow, CompactShow>(COMPACT_GIVES_WAY, { ...all, lineUnderName: false }, (show) =>
    [false, show.line]
      .map((lineUnderName) => ({ ...show, lineUnderName }))
      .find((each) => compactHeight(heights, each) <= room),
  );
}

/**
 * Does the same for an upright stage, where a row of height 0 is left out. The gaps share the room that is left.
 * `isAiry` if all of them are at their largest.
 */
export function uprightFit(room: number, heights: UprightHeights, tablet = false) {
  const limits = Object.entries(tablet ? TABLET_GAPS : HERO_GAPS) as [HeroGap, [number, number]][];
  const hasGap = (show: UprightShow, gap: HeroGap) =>
    gap === 'times' || (show[gap] && !(gap === 'place' && show.chips));
  /** The height of all that shows, with the least gaps or with the most. */
  const height = (show: UprightShow, end: 0 | 1) => {
    const rows = UPRIGHT_GIVES_WAY.filter((row) => show[row]);
    const gaps = limits.filter(([gap]) => hasGap(show, gap));
    return (
      rows.reduce((sum, row) => sum + heights[row], heights.name + heights.times) +
      gaps.reduce((sum, [, limit]) => sum + limit[end], 0)
    );
  };
  const { extra, chips } = heights;
  const all = { extra: extra > 0, chips: chips > 0, place: true, label: true, line: true, rail: true };
  const show = hideUntilFits(UPRIGHT_GIVES_WAY, all, (tried) =>
    height(tried, 0) <= room ? tried : undefined,
  );

  const [least, most] = [height(show, 0), height(show, 1)];
  const share = Math.min(1, Math.max(0, (room - least) / (most - least)));
  const gaps = Object.fromEntries(
    limits.map(([gap, [min, max]]) => [gap, hasGap(show, gap) ? Math.floor(min + share * (max - min)) : 0]),
  ) as Record<HeroGap, number>;
  return { show, gaps, isAiry: share === 1 };
}

/** Hides rows in their order until the others fit, then shows those again that still find room, the last one first. */
function hideUntilFits<Row extends string, Show extends Record<Row, boolean>>(
  order: readonly Row[],
  all: Show,
  fitting: (show: Show) => Show | undefined,
): Show {
  let show = all;
  for (const row of order) {
    if (fitting(show)) break;
    show = { ...show, [row]: false };
  }
  show = fitting(show) ?? show;
  for (const row of order.toReversed()) {
    if (all[row] && !show[row]) show = fitting({ ...show, [row]: true }) ?? show;
  }
  return show;
}
