// Lays out the rows of the day panel: an icon, the prayer's name, when it begins, its iqamah, and how its adhan sounds.

/** The icon before the name, in px. */
const ICON = 34;
/** Between two columns. */
export const COLUMN_GAP = 10;

// Widths in font sizes of "Maghrib", "12:34 PM" and "12:34" in the font of the rows.
const NAME = 3.65;
const TIME = { hour12: 4.15, hour24: 2.7 };

const SIZE = { phone: 19, tablet: 21 };
/** The width of "Now" beside a name. */
const TAG = 50;

export type TimesColumns = {
  /** The rows' font size, before the text sizes of the phone and the app enlarge it. */
  size: number;
  /** The width of a column of times, in px. */
  width: number;
  /** The width of the icon's column. 0 if the text needs the room. */
  glyph: number;
  /** Whether there is room for a word beside the name. */
  tag: boolean;
};

/** Fits each prayer on one line. The font shrinks if its full size is too wide. */
export function timesColumns(given: {
  /** For names and times, in px. */
  room: number;
  hour12: boolean;
  /** Columns of times. */
  times: 1 | 2;
  /** How far the text sizes enlarge the font. */
  scale: number;
  tablet: boolean;
}): TimesColumns {
  const { room, hour12, times, scale, tablet } = given;
  const wanted = tablet ? SIZE.tablet : SIZE.phone;
  const time = hour12 ? TIME.hour12 : TIME.hour24;
  const full = (room - times * COLUMN_GAP) / scale;
  const sizeIn = (free: number) => Math.min(wanted, Math.floor(free / (NAME + times * time)));
  // With larger text, reading matters more than the icons.
  const glyph = scale > 1 && sizeIn(full - ICON / scale) < wanted ? 0 : ICON;
  const free = full - glyph / scale;
  const size = sizeIn(free);
  const tag = free - size * (NAME + times * time) >= TAG;
  return { size, width: Math.ceil(size * scale * time), glyph, tag };
}
