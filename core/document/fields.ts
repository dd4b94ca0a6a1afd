import * as v from 'valibot';
import { zoneNameOf } from '@/core/prayer/civil-date';
import { truncate, truncateName, truncateTrimmed } from '@/core/text/truncate';

// Parts for the schemas of stored documents. Reading a document never fails: a damaged field falls back alone. A field
// that joins a record later needs a fallback (`oneOf`, `optional`, `orNull`, `v.fallback`), since older records lack it.

/** Both bounds are included. */
export const numberBetween = (min: number, max: number) =>
  v.custom<number>((value) => typeof value === 'number' && value >= min && value <= max);

/** Refuses fractions; `roundedBetween` rounds them. */
export const integerBetween = (min: number, max: number) =>
  v.custom<number>(
    (value) => Number.isInteger(value) && (value as number) >= min && (value as number) <= max,
  );

/** Checks the bounds before it rounds. */
export const roundedBetween = (min: number, max: number) =>
  v.pipe(
    numberBetween(min, max),
    v.transform((value) => Math.round(value) || 0), // never -0, which no storage keeps
  );

/** Milliseconds since 1970, up to the last date that JavaScript can show. */
export const instant = numberBetween(0, 8.64e15);

/** Minutes after midnight, 0 to 1439. */
export const minuteOfDay = v.pipe(
  numberBetween(0, 24 * 60),
  v.transform(Math.round),
  v.maxValue(24 * 60 - 1),
);

export const latitude = numberBetween(-90, 90);
export const longitude = numberBetween(-180, 180);

/** The cleaned name of a time zone. The phone may still not know it. */
export const zoneName = v.pipe(
  v.string(),
  v.transform((name) => zoneNameOf(name)),
  v.nonEmpty(),
);

/** Checks only the form: 2026-02-31 passes. */
export const civilDate = v.pipe(v.string(), v.regex(/^\d{4}-\d{2}-\d{2}$/));

/** Any text that `Date.parse` understands; the app writes it with `toISOString`. */
export const dateTimeText = v.pipe(
  v.string(),
  v.check((text) => !Number.isNaN(Date.parse(text))),
);

/** Shortens a text to its greatest length; anything else becomes "". */
const textBy = (shorten: (text: string, max: number) => string) => (max: number) =>
  v.fallback(
    v.pipe(
      v.string(),
      v.transform((text) => shorten(text, max)),
    ),
    '',
  );

export const truncatedText = textBy(truncate);
export const trimmedText = textBy(truncateTrimmed);
export const truncatedName = textBy(truncateName);

export const nonEmpty = (text: v.GenericSchema<string, string>) => v.pipe(v.string(), text, v.nonEmpty());

export const orNull = <Output>(field: v.GenericSchema<unknown, Output>) =>
  v.fallback(v.nullable(field), null);

/** One of `choices`, else the fallback. */
export const oneOf = <const Choice extends string | number>(
  choices: readonly Choice[],
  fallback: NoInfer<Choice>,
) => v.fallback(v.picklist(choices), fallback as never);

/** Leaves the field out if it is missing or invalid. */
export const optional = <Output>(field: v.GenericSchema<unknown, Output>) =>
  v.fallback(v.optional(field), undefined);

export const anyArray = v.custom<unknown[]>(Array.isArray);

/** Drops invalid entries; anything but a list becomes an empty one. */
export const listOf = <Output>(entry: v.GenericSchema<unknown, Output>) =>
  v.fallback(
    v.pipe(
      anyArray,
      v.transform((list) =>
        list.flatMap((value) => {
          const read = v.safeParse(entry, value);
          return read.success ? [read.output] : [];
        }),
      ),
    ),
    () => [],
  );

/** Removes absent fields, so that the record equals itself after a trip through JSON. */
export const record = <Entries extends v.ObjectEntries>(entries: Entries) =>
  v.pipe(v.object(entries), v.transform(withoutAbsent));

/** Refuses a record without any field. */
export const nonEmptyRecord = <Entries extends v.ObjectEntries>(entries: Entries) =>
  v.pipe(
    record(entries),
    v.check((fields) => Object.keys(fields).length > 0),
  );

function withoutAbsent<Fields extends object>(fields: Fields): Fields {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields;
}
