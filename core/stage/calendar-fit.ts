// How the calendar world lays out its month: as large as the room allows, giving up events before days.

/** The smallest day cell that a finger still hits. */
export const CALENDAR_CELL_NEED = { phone: 33, tablet: 44 } as const;
/** The smallest day cell where the heading stands beside the grid, on a phone that lies on its side. */
export const CALENDAR_CELL_INLINE = 20;
const CALENDAR_CELL_MOST = { phone: 50, tablet: 70 } as const;

/**
 * Room around the heading and the weekdays, around a heading beside the grid, and around that grid, which ends above the
 * deck's handle.
 */
export const CALENDAR_HEAD_AROUND = 68;
export const CALENDAR_SIDE_AROUND = 30;
export const CALENDAR_GRID_AROUND = 48;

export const CALENDAR_GRID_WEEKS = 6;
export const CALENDAR_EVENTS_ROOM = 2;
/** What the buttons beside the month add to its heading. */
export const CALENDAR_NAV_EXTRA = 27;

/** Between two weeks. */
export const WEEK_GAP = 3;
const EVENTS_GAP = 12;

/** Guessed heights, until the real ones are measured. */
const GUESS = {
  phone: { weekdays: 13, heading: 88, eventFixed: 21, eventText: 23, eventLine: 18 },
  tablet: { weekdays: 15, heading: 110, eventFixed: 27, eventText: 25, eventLine: 20 },
} as const;

/** Heights: `head` of everything above the grid, `event` of one event. */
export type CalendarSizes = { head: number; event: number; heading: number; weekdays: number };

export type CalendarLayout = {
  cell: number;
  /** How many events are shown. */
  events: number;
  /** Small cells on a tablet. */
  small: boolean;
  /** The heading and the events stand beside the grid. */
  beside: boolean;
  /** Low cells, which have both dates in one line. */
  inline: boolean;
  scroll: boolean;
};

export function calendarParts(tablet: boolean, fontScale = 1, textScale = 1): CalendarSizes {
  const guess = GUESS[tablet ? 'tablet' : 'phone'];
  const scale = Math.max(1, fontScale);
  const heading = 10 + (guess.heading - guess.weekdays) * scale;
  const event = guess.eventFixed + guess.eventText * scale * textScale + guess.eventLine * scale;
  return calendarPartsOf(heading, guess.weekdays * scale, event);
}

export function calendarMonthParts(tablet: boolean, fontScale = 1, textScale = 1): CalendarSizes {
  const { heading, weekdays, event } = calendarParts(tablet, fontScale, textScale);
  return calendarMonthPartsOf(heading + CALENDAR_NAV_EXTRA, weekdays, event, calendarLineGuess(fontScale));
}

export const calendarPartsOf = (heading: number, weekdays: number, event: number): CalendarSizes => ({
  head: CALENDAR_HEAD_AROUND + heading + weekdays,
  event,
  heading,
  weekdays,
});

/** `line` is the one on the sighting of the new moon, under the heading. */
export const calendarMonthPartsOf = (heading: number, weekdays: number, event: number, line: number) =>
  calendarPartsOf(heading + line, weekdays, event);

export const calendarLineGuess = (fontScale = 1) => 13 + 16 * Math.max(1, fontScale);

export function calendarFit(
  height: number,
  top: number,
  bottom: number,
  events: number,
  weeks: number,
  tablet: boolean,
  sizes = calendarParts(tablet),
  landscape = false,
): CalendarLayout {
  const room = height - top - bottom;
  const rows = Math.max(1, weeks);
  const gaps = WEEK_GAP * (rows - 1);
  const most = CALENDAR_CELL_MOST[tablet ? 'tablet' : 'phone'];
  const layout = { events, small: tablet, beside: false, inline: false, scroll: false };

  const fewer = Array.from({ length: Math.max(0, events + 1) }, (_, at) => ({
    shown: events - at,
    large: false,
  }));
  const stacked = tablet ? [{ shown: events, large: true }, ...fewer] : fewer;
  // A tablet on its side has room for a column of events beside large days.
  for (const { shown, large } of tablet && landscape ? [] : stacked) {
    const gridRoom = room - sizes.head + (shown === 0 ? EVENTS_GAP : 0) - gaps - shown * sizes.event;
    const cell = Math.floor(gridRoom / rows);
    if (cell < CALENDAR_CELL_NEED[large ? 'tablet' : 'phone']) continue;
    return { ...layout, cell: Math.min(most, cell), events: shown, small: tablet && !large };
  }
  if (!landscape) return { ...layout, cell: CALENDAR_CELL_NEED.phone, scroll: true };

  const cell = Math.floor((room - CALENDAR_GRID_AROUND - sizes.weekdays - gaps) / rows);
  const side = room - CALENDAR_SIDE_AROUND - sizes.heading;
  if (cell < CALENDAR_CELL_INLINE || side < 0)
    return { ...layout, cell: CALENDAR_CELL_INLINE, beside: true, inline: true, scroll: true };
  const gap = tablet ? EVENTS_GAP : 0;
  const fitting = sizes.event > 0 ? Math.floor((side - gap) / sizes.event) : events;
  return {
    ...layout,
    cell: Math.min(most, cell),
    small: tablet && cell < CALENDAR_CELL_NEED.tablet,
    events: Math.max(0, Math.min(events, fitting)),
    beside: true,
    inline: cell < CALENDAR_CELL_NEED.phone,
  };
}

/** The height of a day in a month of `weeks` weeks that is as high as a month of six. */
export const calendarFilled = (cell: number, weeks: number) =>
  (CALENDAR_GRID_WEEKS * (cell + WEEK_GAP)) / weeks - WEEK_GAP;

/** How far to scroll a month to show the week of today, `row`. Its heading is then in view as a whole or not at all. */
export function calendarScrollTo(
  { scroll, beside, cell }: CalendarLayout,
  { heading, weekdays }: CalendarSizes,
  row: number,
  viewHeight: number,
) {
  if (!scroll || row < 0) return 0;
  const grid = 24 + weekdays + 8 + (beside ? 0 : heading + 18);
  const bottom = grid + (row + 1) * cell + row * WEEK_GAP;
  const needed = Math.max(0, bottom + 8 - viewHeight);
  return needed > 0 && !beside ? Math.max(needed, 24 + heading + 10) : needed;
}

/** The height that the calendar takes. */
export function calendarDrawn(
  { cell, events, beside }: CalendarLayout,
  { head, event, heading, weekdays }: CalendarSizes,
  weeks: number,
) {
  const rows = Math.max(1, weeks);
  const grid = rows * cell + WEEK_GAP * (rows - 1);
  const list = events * event;
  return beside
    ? Math.max(CALENDAR_SIDE_AROUND + heading + list, CALENDAR_GRID_AROUND + weekdays + grid)
    : head - EVENTS_GAP + grid + (events > 0 ? EVENTS_GAP + list : 0);
}
