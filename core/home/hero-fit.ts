import type { TextPart } from '@/core/text/i18n';

// How the words of the home's hero keep readable at every text size, and what gives way on a low screen.

/** How far the worlds' texts follow the phone's text size, on an upright and on a low stage. */
export const UPRIGHT_TEXT_CAP = 1.5;
export const COMPACT_TEXT_CAP = 1.15;
/** From this size on the countdown needs the room of the rules at its sides. */
export const LINE_RULES_MAX_SCALE = 1.5;
/** The usual height of the home's bar at the top. */
export const CHROME_USUAL = 46;
/** What a low stage does without, the first one first. */
export const COMPACT_GIVES_WAY = ['place', 'extra', 'label', 'line', 'rail'] as const;
type GivesWay = (typeof COMPACT_GIVES_WAY)[number];

/**
 * The same where the lines stand one under the other: first the air between them, and what comes after the next
 * prayer, which the rail tells as well.
 */
export const UPRIGHT_GIVES_WAY = ['air', 'extra', 'chips', 'place', 'label', 'line', 'rail'] as const;
type UprightShow = Record<(typeof UPRIGHT_GIVES_WAY)[number], boolean>;
/** Heights of the parts, without the gaps between them. */
type UprightHeights = Record<Exclude<keyof UprightShow, 'air'> | 'name' | 'times', number>;

/** The gap above each line of an upright hero; `place` and `chips` have theirs below, where one of them is the last. */
const HERO_GAPS = {
  phone: { place: 26, chips: 22, name: 14, times: 18, line: 14, extra: 10 },
  tablet: { place: 26, chips: 22, name: 16, times: 18, line: 26, extra: 10 },
  tight: { place: 10, chips: 8, name: 4, times: 8, line: 6, extra: 2 },
} as const;

/** Heights of the parts, each with its gap. `lineUnder` is the countdown where it stands under the name. */
export type CompactHeights = Record<GivesWay | 'name' | 'times' | 'lineUnder', number>;
/** The name and the times always show. */
export type CompactShow = Record<GivesWay | 'lineUnderName', boolean>;

export const lineRulesShow = (line: { fontScale: number; textSize: number; wrapped: boolean }) =>
  !line.wrapped && line.fontScale * line.textSize < LINE_RULES_MAX_SCALE;

/** The words of a countdown without its figures: the same from minute to minute. */
export const lineWordsKey = (parts: readonly TextPart[]) =>
  parts
    .map(({ text }) => text)
    .join('')
    .replace(/\d/g, '');

/** Where a sign hangs beyond the end of its column. */
export const signHangEnd = (box: number, inset: number) => inset - box;

/** How far the stage moves down under a bar that large text has made taller. */
export const dotsDrop = (chromeHeight: number) => Math.max(0, Math.ceil(chromeHeight - CHROME_USUAL));

/** The fixed height of a text of one line. */
export const fittedLineBox = (lineHeight: number, scale: number) => Math.ceil(lineHeight * scale) + 1;

/** The room of the hero's times, whichever they are: begin and iqamah, or the steps of a fast, on two lines. */
export const timesRoom = (scale: number, tablet = false) => 6 + (tablet ? 66 : 52) * Math.max(1, scale);

/** What the parts will measure, until they have been. */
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
  const of = (part: GivesWay) => (show[part] ? heights[part] : 0);
  const lineUnder = show.line && show.lineUnderName ? heights.lineUnder : 0;
  const left = of('label') + heights.name + of('extra') + lineUnder;
  const right = heights.times + (show.lineUnderName ? 0 : of('line'));
  return of('place') + Math.max(left, right) + of('rail');
}

/** Hides rows until the rest fits, then brings back those that still find room. */
export function compactFit(room: number, heights: CompactHeights): CompactShow {
  const all = { place: true, extra: heights.extra > 0, label: true, line: true, rail: true };
  return giveWay<GivesWay, CompactShow>(COMPACT_GIVES_WAY, { ...all, lineUnderName: false }, (show) =>
    [false, show.line]
      .map((lineUnderName) => ({ ...show, lineUnderName }))
      .find((each) => compactHeight(heights, each) <= room),
  );
}

/** The same on an upright stage. Chips that there are none of have no height. */
export function uprightFit(room: number, heights: UprightHeights, tablet = false): UprightShow {
  const chips = heights.chips > 0;
  const all = { air: true, extra: true, chips, place: true, label: true, line: true, rail: true };
  return giveWay(UPRIGHT_GIVES_WAY, all, (show) =>
    uprightHeight(heights, show, tablet) <= room ? show : undefined,
  );
}

export const heroGaps = (airy: boolean, tablet: boolean) =>
  HERO_GAPS[airy ? (tablet ? 'tablet' : 'phone') : 'tight'];

function uprightHeight(heights: UprightHeights, show: UprightShow, tablet: boolean): number {
  const gaps = heroGaps(show.air, tablet);
  const above = show.chips ? gaps.chips : show.place ? gaps.place : 0;
  const rows = (['place', 'chips', 'label', 'line', 'extra', 'rail'] as const).filter((row) => show[row]);
  const gapOf = { line: gaps.line, extra: gaps.extra, place: 0, chips: 0, label: gaps.name, rail: 0 };
  return rows.reduce(
    (sum, row) => sum + heights[row] + gapOf[row],
    above + heights.name + gaps.times + heights.times,
  );
}

/** What shows of `all`: the rows that don't fit give way in their order, and the last ones return first. */
function giveWay<Row extends string, Show extends Record<Row, boolean>>(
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
