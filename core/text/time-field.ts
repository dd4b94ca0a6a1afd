/** What stands in the boxes of a time field. `pm` counts on the 12-hour clock alone. */
export type TimeFields = { hour: string; minute: string; pm: boolean };

const HALF_DAY = 12;

export function timeFields(minutes: number | null, hour12: boolean, defaultPm: boolean): TimeFields {
  if (minutes === null) return { hour: '', minute: '', pm: defaultPm };
  const hour = Math.floor(minutes / 60);
  return {
    hour: String(hour12 ? hour % HALF_DAY || HALF_DAY : hour),
    minute: String(minutes % 60).padStart(2, '0'),
    pm: hour >= HALF_DAY,
  };
}

/** The minutes of the day that the boxes say: null when they are empty, and which of them are wrong. */
export function readTime({ hour, minute, pm }: TimeFields, hour12: boolean) {
  if (!hour && !minute) return { value: null, badHour: false, badMinute: false };
  const [hours, minutes] = [Number(hour), Number(minute)];
  const badHour = !hour || (hour12 ? hours < 1 || hours > HALF_DAY : hours > 23);
  const badMinute = minutes > 59;
  const half = pm ? HALF_DAY : 0;
  const value = (hour12 ? (hours % HALF_DAY) + half : hours) * 60 + minutes;
  return { value, badHour, badMinute };
}

export const twoDigits = (typed: string) => typed.replace(/\D/g, '').slice(0, 2);

/** Whether no further digit can follow in the hour box. */
export const hourIsWhole = (hour: string, hour12: boolean) =>
  hour.length === 2 || Number(hour) > (hour12 ? 1 : 2);
