import * as v from 'valibot';
import { zoneNameOf } from '@/core/prayer/civil-date';

// The fields of stored documents. Reading one back never fails: what can't be used falls back alone. A field that
// joins a record later needs a fallback (`choice`, `maybe`, `orNull`, `v.fallback`): the records of before lack it.

/** A number within its bounds, both included. */
export const within = (min: number, max: number) =>
  v.custom<number>((value) => typeof value === 'number' && value >= min && value <= max);

/** Rounded to a whole number, once it has proved to be within its bounds. */
export const rounded = (min: number, max: number) =>
  v.pipe(
    within(min, max),
    v.transform((value) => Math.round(value) || 0), // never -0, which no storage keeps
  );

/** A whole number within its bounds; a fraction is no such number. */
export const whole = (min: number, max: number) =>
  v.custom<number>(
    (value) => Number.isInteger(value) && (value as number) >= min && (value as number) <= max,
  );

/** Minutes after midnight, 0 to 1439. */
export const minuteOfDay = v.pipe(within(0, 24 * 60), v.transform(Math.round), v.maxValue(24 * 60 - 1));

export const latitude = within(-90, 90);
export const longitude = within(-180, 180);

/** A time zone's name, cleaned; whether the phone knows it is another question. */
export const zoneName = v.pipe(
  v.string(),
  v.transform((name) => zoneNameOf(name)),
  v.nonEmpty(),
);

/** A civil date by its form: four digits, two and two. */
export const civilDate = v.pipe(v.string(), v.regex(/^\d{4}-\d{2}-\d{2}$/));

/** A text that reads as a date and time, as `toISOString` writes it. */
export const instantText = v.pipe(
  v.string(),
  v.check((text) => !Number.isNaN(Date.parse(text))),
);

/** A text made to fit its longest length, or "". */
const textBy = (shorten: (text: string, max: number) => string) => (max: number) =>
  v.fallback(
    v.pipe(
      v.string(),
      v.transform((text) => shorten(text, max)),
    ),
    '',
  );

export const cutText = textBy(cut);
/** As `cutText`, without the white space around it. */
export const trimmedText = textBy(cutTrimmed);
/** As `trimmedText`, ending at a word. */
export const nameText = textBy(cutName);

export function cutTrimmed(text: string, max: number): string {
  return cut(text.trim(), max).trimEnd();
}

/** Leaves out the word that doesn't fit, and a sign such as "&" that led to it. */
export function cutName(name: string, max: number): string {
  const trimmed = name.trim();
  if (trimmed.length <= max) return trimmed;
  const words = trimmed
    .slice(0, max + 1)
    .replace(/^(.*?[^\s\p{Pd}\p{Ps}&,/])[\s\p{Pd}\p{Ps}&,/]*\s\S*$/u, '$1');
  return cutTrimmed(words, max);
}

/** A text that says something. */
export const filled = (text: v.GenericSchema<string, string>) => v.pipe(v.string(), text, v.nonEmpty());

export const orNull = <Output>(field: v.GenericSchema<unknown, Output>) =>
  v.fallback(v.nullable(field), null);

/** One of a list of choices, or the given one. */
export const choice = <const Choice extends string | number>(
  choices: readonly Choice[],
  fallback: NoInfer<Choice>,
) => v.fallback(v.picklist(choices), fallback as never);

/** A field that is left out when there is nothing valid to keep in it. */
export const maybe = <Output>(field: v.GenericSchema<unknown, Output>) =>
  v.fallback(v.optional(field), undefined);

/** A list without its invalid entries. Whatever is no list is an empty one. */
export const listOf = <Output>(entry: v.GenericSchema<unknown, Output>) =>
  v.fallback(
    v.pipe(
      anyList,
      v.transform((list) =>
        list.flatMap((value) => {
          const read = v.safeParse(entry, value);
          return read.success ? [read.output] : [];
        }),
      ),
    ),
    () => [],
  );

export const anyList = v.custom<unknown[]>(Array.isArray);

export type Fields = Record<string, unknown>;
export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A record without its absent fields, so that it equals itself after a trip through JSON. */
export const record = <Entries extends v.ObjectEntries>(entries: Entries) =>
  v.pipe(v.object(entries), v.transform(withoutAbsent));

/** A record that counts only when something is in it. */
export const filledRecord = <Entries extends v.ObjectEntries>(entries: Entries) =>
  v.pipe(
    record(entries),
    v.check((fields) => Object.keys(fields).length > 0),
  );

/** Never through the middle of an emoji. */
export function cut(text: string, max: number): string {
  return text.slice(0, max).replace(/[\uD800-\uDBFF]$/, '');
}

function withoutAbsent<Fields extends object>(fields: Fields): Fields {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields;
}
