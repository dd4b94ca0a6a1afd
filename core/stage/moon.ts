import { type CivilDate, toLocalDate } from '@/core/prayer/civil-date';
import { falakMoonElongation } from '@/core/stage/falak/sky';
import { SHORT_DATE } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { mod } from './turn';

// The Moon of an evening, as the calendar draws it.

/** The Moon of a day is the one of its evening, at this local hour. */
export const CALENDAR_MOON_HOUR = 21;
export const CALENDAR_GLIDE_MS = 450;

export type CalendarMoon = {
  /** Degrees from the Sun: 0 new, 90 first quarter, 180 full. */
  elongation: number;
  /** The lit part of the disc, 0 to 1. */
  lit: number;
  waxing: boolean;
  /** Upside down, as seen from the southern half of the Earth. */
  turned: boolean;
  dark: string;
  /** Names the chosen day; null for tonight's Moon. */
  label: string | null;
};

export const moonLit = (elongation: number) => (1 - Math.cos((elongation * Math.PI) / 180)) / 2;

/** The dark part of the disc as an SVG path around its centre. */
export function moonDarkPath(elongation: number, radius = 100): string {
  const at = mod(elongation, 360);
  const cos = Math.cos((at * Math.PI) / 180);
  const waning = at >= 180 ? 1 : 0;
  const crescent = cos < 0 ? 0 : 1;
  const edge = `A${radius} ${radius} 0 0 ${waning} 0 ${radius}`;
  const terminator = `A${(Math.abs(cos) * radius).toFixed(2)} ${radius} 0 0 ${waning ? crescent : 1 - crescent} 0 ${-radius}`;
  return `M0 ${-radius}${edge}${terminator}Z`;
}

function moonAt(instant: Date, latitude: number, radius: number, label: string | null): CalendarMoon {
  const elongation = falakMoonElongation(instant);
  return {
    elongation,
    lit: moonLit(elongation),
    waxing: elongation < 180,
    turned: latitude < 0,
    dark: moonDarkPath(elongation, radius),
    label,
  };
}

export const calendarMoonTonight = (now: Date, latitude: number, radius = 100): CalendarMoon =>
  moonAt(now, latitude, radius, null);

export function calendarMoonOn(day: CivilDate, latitude: number, i18n: I18n, radius = 100): CalendarMoon {
  const evening = toLocalDate(day);
  evening.setHours(CALENDAR_MOON_HOUR, 0, 0, 0);
  const label = i18n.t('calendar.moon.on', { date: i18n.dateWith(evening, SHORT_DATE) });
  return moonAt(evening, latitude, radius, label);
}

/** Degrees from one phase to another, the shorter way round. */
export const moonGlideStep = (from: number, to: number): number => mod(to - from + 540, 360) - 180;

export function moonGlideAt(from: number, to: number, progress: number): number {
  if (progress >= 1) return mod(to, 360);
  const slowing = 1 - (1 - Math.max(0, progress)) ** 3;
  return mod(from + moonGlideStep(from, to) * slowing, 360);
}
