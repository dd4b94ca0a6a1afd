// The rows of an opened day: a sign, the prayer's name, when it begins, its iqamah, and the sign of its adhan.

/** The sign before the name, in px. */
const GLYPH = 34;
/** Between two columns. */
export const COLUMN_GAP = 10;

// In parts of the type's size: "Maghrib", "12:34 PM" and "12:34" in the letters of the rows.
const NAME = 3.65;
const TIME = { hour12: 4.15, hour24: 2.7 };

const SIZE = { phone: 19, tablet: 21 };
/** "Now" beside a name. */
const TAG = 50;

export type TimesColumns = {
  /** The rows' type, before the text sizes of the phone and the app. */
  size: number;
  /** Of a column of times as it is shown, in px. */
  width: number;
  /** Of the sign's column; 0 where the letters need its room. */
  glyph: number;
  /** Whether there is room for a word beside the name. */
  tag: boolean;
};

/** Gives each prayer one line in so much room: where the full size is too wide, the rows' type shrinks. */
export function timesColumns(given: {
  /** For names and times, in px. */
  room: number;
  hour12: boolean;
  /** Columns of times. */
  times: 1 | 2;
  /** How far the text sizes enlarge the type. */
  scale: number;
  tablet: boolean;
}): TimesColumns {
  const { room, hour12, times, scale, tablet } = given;
  const wanted = tablet ? SIZE.tablet : SIZE.phone;
  const time = hour12 ? TIME.hour12 : TIME.hour24;
  const full = (room - times * COLUMN_GAP) / scale;
  const sizeIn = (free: number) => Math.min(wanted, Math.floor(free / (NAME + times * time)));
  // Who asks for larger texts would rather read than see the sun and the moon.
  const glyph = scale > 1 && sizeIn(full - GLYPH / scale) < wanted ? 0 : GLYPH;
  const free = full - glyph / scale;
  const size = sizeIn(free);
  const tag = free - size * (NAME + times * time) >= TAG;
  return { size, width: Math.ceil(size * scale * time), glyph, tag };
}
