// How the calendar's month turns, and how its list of events moves under a finger.

/** A tapped day's Moon shows this long. */
export const CALENDAR_PEEK_MS = 6000;
export const CALENDAR_TURN_MS = 280;
export const CALENDAR_TURN_PX = 36;
/** How far a finger moves before it is known whose the drag is, in px. */
export const LIST_DRAG_SLOP = 7;
/** Px per ms. */
export const LIST_FLICK_SPEED = 0.2;
export const LIST_FLICK_MS = 240;
/** The mean width of a letter of the month's name, in type sizes. */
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

/** Whose a drag over the events is; null until it has gone far enough to tell. */
export function calendarListDrag(
  dx: number,
  dy: number,
  { offset, max }: { offset: number; max: number },
  slop = LIST_DRAG_SLOP,
) {
  'worklet';
  if (Math.abs(dx) < slop && Math.abs(dy) < slop) return null;
  if (Math.abs(dx) > Math.abs(dy)) return 'stage';
  if (dy < 0) return max - offset > 1 ? 'list' : 'sheet';
  return offset > 1 ? 'list' : 'home';
}

export function calendarListKept(offset: number, max: number) {
  'worklet';
  return Math.min(Math.max(0, max), Math.max(0, offset));
}

export function calendarListAt(start: number, dy: number, max: number) {
  'worklet';
  return calendarListKept(start - dy, max);
}

/** Where a release at `speed` carries the list, or null when it stays. */
export function calendarListFlick(offset: number, speed: number, max: number) {
  'worklet';
  return Math.abs(speed) > LIST_FLICK_SPEED ? calendarListKept(offset - speed * LIST_FLICK_MS, max) : null;
}

/** The type size at which the month's name fits its room, in half points. */
export function monthNameSize(name: string, largest: number, room: number, fontScale: number): number {
  const letters = Math.max(1, name.length) * Math.max(1, fontScale);
  const fitting = Math.floor((room / (TITLE_LETTER * letters)) * 2) / 2;
  return Math.max(MONTH_NAME_LEAST, Math.min(largest, fitting));
}
