import { foldDigits } from './fold';

// How a time of the day is set: by plus and minus, by AM and PM, or typed. Minutes of the day run on past midnight.

const MINUTE_STEP = 5;
const DAY = 24 * 60;
const HALF_DAY = DAY / 2;

export const inDay = (minutes: number) => ((Math.round(minutes) % DAY) + DAY) % DAY;

export const stepHour = (minutes: number, hours: number) => inDay(minutes + hours * 60);

/** A press goes to the next five, a hold minute by minute; the hour never changes. */
export function stepMinute(minutes: number, delta: number, held = false): number {
  const now = inDay(minutes);
  const minute = now % 60;
  const five = delta > 0 ? Math.floor(minute / MINUTE_STEP) + 1 : Math.ceil(minute / MINUTE_STEP) - 1;
  const next = held ? minute + delta : five * MINUTE_STEP;
  return now - minute + (((next % 60) + 60) % 60);
}

/** The same time on the clock's face, in the other half of the day. */
export const withHalf = (minutes: number, pm: boolean) => (inDay(minutes) % HALF_DAY) + (pm ? HALF_DAY : 0);

export function clockOf(minutes: number, twelveHour: boolean) {
  const hour = Math.floor(inDay(minutes) / 60);
  return {
    hour: String(twelveHour ? hour % 12 || 12 : hour),
    minute: String(inDay(minutes) % 60).padStart(2, '0'),
    pm: hour >= 12,
  };
}

/** What stands in the field: up to two digits each, and the half of the day. */
export type TimeFields = { hour: string; minute: string; pm: boolean };

export const fieldsOf = (time: number | null, twelveHour: boolean, defaultPm: boolean): TimeFields =>
  time === null ? { hour: '', minute: '', pm: defaultPm } : clockOf(time, twelveHour);

export const typedDigits = (text: string) => foldDigits(text).replace(/\D/g, '').slice(0, 2);

/** No second digit can follow, so the minutes are next. */
export const isWholeHour = (hour: string, twelveHour: boolean) =>
  hour.length === 2 || Number(hour) > (twelveHour ? 1 : 2);

/** Which parts no time has. A field that is empty as a whole has none, and nothing wrong. */
export function wrongParts({ hour, minute }: TimeFields, twelveHour: boolean) {
  const [least, most] = twelveHour ? [1, 12] : [0, 23];
  return {
    hour: hour === '' ? minute !== '' : Number(hour) < least || Number(hour) > most,
    minute: Number(minute) > 59,
  };
}

/** Null for an empty field, undefined where a part is wrong. Without minutes it is the full hour. */
export function readTime(fields: TimeFields, twelveHour: boolean): number | null | undefined {
  const wrong = wrongParts(fields, twelveHour);
  if (wrong.hour || wrong.minute) return undefined;
  if (fields.hour === '') return null;
  const time = Number(fields.hour) * 60 + Number(fields.minute);
  return twelveHour ? withHalf(time, fields.pm) : time;
}
