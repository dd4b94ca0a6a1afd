import { foldDigits } from './fold';

// Changes a time of the day by its plus and minus buttons, by AM and PM, or by typing. After 23:59 comes 0:00.

const MINUTE_STEP = 5;
const DAY = 24 * 60;
const HALF_DAY = DAY / 2;

export const wrapToDay = (minutes: number) => ((Math.round(minutes) % DAY) + DAY) % DAY;

export const stepHour = (minutes: number, hours: number) => wrapToDay(minutes + hours * 60);

/** A press goes to the next multiple of five, a hold minute by minute. The hour never changes. */
export function stepMinute(minutes: number, delta: number, held = false): number {
  const now = wrapToDay(minutes);
  const minute = now % 60;
  const five = delta > 0 ? Math.floor(minute / MINUTE_STEP) + 1 : Math.ceil(minute / MINUTE_STEP) - 1;
  const next = held ? minute + delta : five * MINUTE_STEP;
  return now - minute + (((next % 60) + 60) % 60);
}

/** Switches between AM and PM. */
export const withHalf = (minutes: number, pm: boolean) =>
  (wrapToDay(minutes) % HALF_DAY) + (pm ? HALF_DAY : 0);

export function clockOf(minutes: number, twelveHour: boolean) {
  const hour = Math.floor(wrapToDay(minutes) / 60);
  return {
    hour: String(twelveHour ? hour % 12 || 12 : hour),
    minute: String(wrapToDay(minutes) % 60).padStart(2, '0'),
    pm: hour >= 12,
  };
}

/** The typed text: up to two digits each. */
export type TimeFields = { hour: string; minute: string; pm: boolean };

export const toTimeFields = (time: number | null, twelveHour: boolean, defaultPm: boolean): TimeFields =>
  time === null ? { hour: '', minute: '', pm: defaultPm } : clockOf(time, twelveHour);

export const firstTwoDigits = (text: string) => foldDigits(text).replace(/\D/g, '').slice(0, 2);

/** Whether no second digit can follow, so that the cursor moves on to the minutes. */
export const isHourComplete = (hour: string, twelveHour: boolean) =>
  hour.length === 2 || Number(hour) > (twelveHour ? 1 : 2);

/** Which parts are invalid. None are if the whole field is empty. */
export function invalidParts({ hour, minute }: TimeFields, twelveHour: boolean) {
  const [least, most] = twelveHour ? [1, 12] : [0, 23];
  return {
    hour: hour === '' ? minute !== '' : Number(hour) < least || Number(hour) > most,
    minute: Number(minute) > 59,
  };
}

/** Null for an empty field, undefined if a part is invalid. Missing minutes count as 0. */
export function parseTime(fields: TimeFields, twelveHour: boolean): number | null | undefined {
  const wrong = invalidParts(fields, twelveHour);
  if (wrong.hour || wrong.minute) return undefined;
  if (fields.hour === '') return null;
  const time = Number(fields.hour) * 60 + Number(fields.minute);
  return twelveHour ? withHalf(time, fields.pm) : time;
}
