// How the calendar's month turns, and how its name finds room.

/** How long the Moon of a tapped day is shown. */
export const CALENDAR_PEEK_MS = 6000;
export const CALENDAR_TURN_MS = 280;
export const CALENDAR_TURN_PX = 36;
/** The mean width of a letter of the month's name, in font sizes. */
export const TITLE_LETTER = 0.45;

const MONTH_NAME_LEAST = 12;

export type TurnFrom = 'left' | 'right' | null;

/** A later month comes from the right. */
export const calendarTurnFrom = (before: number, after: number): TurnFrom =>
  before === after ? null : after > before ? 'right' : 'left';

export function calendarTurnStart(from: TurnFrom, still: boolean): { x: number; opacity: number } {
  if (!from) return { x: 0, opacity: 1 };
  const x = still ? 0 : CALENDAR_TURN_PX;
  return { x: from === 'left' ? -x || 0 : x, opacity: 0 };
}

/** The font size at which the month's name fits its room, in half points. */
export function monthNameSize(name: string, largest: number, room: number, fontScale: number): number {
  const letters = Math.max(1, name.length) * Math.max(1, fontScale);
  const fitting = Math.floor((room / (TITLE_LETTER * letters)) * 2) / 2;
  return Math.max(MONTH_NAME_LEAST, Math.min(largest, fitting));
}
