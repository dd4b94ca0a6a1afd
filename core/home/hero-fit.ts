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
  const fitting = (show: CompactShow) =>
    [false, show.line]
      .map((lineUnderName) => ({ ...show, lineUnderName }))
      .find((each) => compactHeight(heights, each) <= room);

  const exists = (part: GivesWay) => part !== 'extra' || heights.extra > 0;
  let show: CompactShow = {
    place: true,
    extra: exists('extra'),
    label: true,
    line: true,
    rail: true,
    lineUnderName: false,
  };
  for (const part of COMPACT_GIVES_WAY) {
    if (fitting(show)) break;
    show = { ...show, [part]: false };
  }
  show = fitting(show) ?? show;
  for (const part of COMPACT_GIVES_WAY.toReversed()) {
    if (!show[part] && exists(part)) show = fitting({ ...show, [part]: true }) ?? show;
  }
  return show;
}
