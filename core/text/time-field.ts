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

/** The digits of what was typed, with or without a colon between them. */
export const typedDigits = (text: string) => foldDigits(text).replace(/\D/g, '').slice(0, 4);

const HOUR = '(\\d|[01]\\d|2[0-3])';
/** An hour; all of a time; one whose minutes have begun. */
const FACES = ['', '([0-5]\\d)', '([0-5])'].map((minute) => new RegExp(`^${HOUR}${minute}$`));

/** Where typed digits stand on the clock: 1, 12, 1:23, 12:30. Null for those that no time begins with. */
export function typedFace(digits: string): { hour: string; minute: string } | null {
  for (const face of FACES) {
    const [, hour, minute = ''] = face.exec(digits) ?? [];
    if (hour) return { hour, minute };
  }
  return null;
}

/** The time that typed digits say, or null. On a clock of twelve hours it lies in the same half of the day as `now`. */
export function typedTime(digits: string, now: number, twelveHour: boolean): number | null {
  const { hour, minute } = typedFace(digits) ?? { hour: '', minute: '' };
  if (!hour || minute.length === 1) return null;
  const time = Number(hour) * 60 + Number(minute);
  const named = twelveHour && Number(hour) >= 1 && Number(hour) <= 12;
  return named ? withHalf(time, inDay(now) >= HALF_DAY) : time;
}
