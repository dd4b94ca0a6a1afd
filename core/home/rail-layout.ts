import { clamp } from '@/core/numbers';
import { FARD } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import type { RailView } from './rail-view';

// Lays out the day's rail in six columns: the five prayers, and sunrise among them.

export const RAIL_COLUMNS = 6;
/** How far the rail's texts follow the phone's text size. */
export const RAIL_FONT_CAP = 1.3;
/** Every text of the rail has one line, and shrinks where that is too short. */
export const RAIL_TEXT = { lines: 1, least: 0.6, scaleCap: RAIL_FONT_CAP } as const;
/** A line's height in font sizes. */
export const RAIL_LINE = 1.32;

/**
 * Converts a position of `RailView`, where sunrise lies somewhere in the first quarter, to evenly spaced columns. Both
 * run from 0 to 1.
 */
export function onSixColumns(progress: number, sunrise: number): number {
  const at = clamp(progress, 0, 1) * 4;
  const split = clamp(clamp(sunrise, 0, 1) * 4, 0.001, 0.999);
  if (at <= split) return at / split / 5;
  return (at < 1 ? 1 + (at - split) / (1 - split) : at + 1) / 5;
}

/** Where a point between the first and the last column's centre lies, in % of the rail's width. */
export function columnCentre(fraction: number): number {
  const half = 100 / RAIL_COLUMNS / 2;
  return half + clamp(fraction, 0, 1) * (100 - 2 * half);
}

/** Estimates the rail's height until it is measured. */
export function railGuess(fontScale: number, { iqamahs, fast }: { iqamahs: boolean; fast: boolean }): number {
  const scale = clamp(fontScale, 1, RAIL_FONT_CAP);
  const [name, iqamah] = [13, 12].map((size) => size * RAIL_LINE * scale);
  return 2 + (fast ? 20 : 0) + 23 + name + 1 + name + (iqamahs ? 1 + iqamah : 0);
}

/** What a screen reader says for the rail. */
export function railSummary({ slots, sunrise, iqamahs, fast }: RailView, { t }: I18n): string {
  const [fajr, ...others] = slots.map(({ name, time, iqamah }) =>
    [`${name} ${time}`, ...(iqamahs && iqamah ? [iqamah] : [])].join(', '),
  );
  const timeOf = (prayer: (typeof FARD)[number]) => slots[FARD.indexOf(prayer)].time;
  const fasting = fast && {
    start: fast.start,
    from: timeOf('fajr'),
    end: fast.end,
    to: timeOf('maghrib'),
  };
  return [
    fajr,
    `${t('prayer.sunrise')} ${sunrise.time}`,
    ...others,
    ...(fasting ? [t('home.rail.fast', fasting)] : []),
  ].join('. ');
}
