import * as v from 'valibot';
import { isRecord, type UnknownRecord } from '@/core/json';
import { HOUR_MS, MINUTE_MS } from '@/core/numbers';
import { placeDateAt } from '@/core/prayer/civil-date';
import type { PrayerContext, PrayerEventKey } from '@/core/prayer/context';
import { FARD } from '@/core/prayer/terms';
import { integerBetween, listOf, orNull } from './fields';

// What the app remembers about the user besides the settings. The `person` records move to a new phone, the `device`
// records stay. An unknown field comes from a newer version and is kept.

export const PERSON_VERSION = 1;
export const PERSON_DEVICE_KEY = 'velmo.person.device.v1';

export const SHAWWAL_DAYS = 6;
export const TASBIH_RINGS = [33, 33, 34] as const;
export const QUIET_SPANS = ['next', 'twoHours', 'untilFajr'] as const;

export const QUIET_MAX_MS: Record<(typeof QUIET_SPANS)[number], number> = {
  next: 26 * HOUR_MS,
  twoHours: 121 * MINUTE_MS,
  untilFajr: 26 * HOUR_MS,
};

const DATES_MAX = 1000;
const EID_YEARS_MAX = 10;
const NOT_NOW_MAX = 16;

/** Names the time from one prayer to the next: `2026-03-03:asr`. */
export type WindowKey = PrayerEventKey;

/** A record that keeps unknown fields. Its type has only the known ones. */
function openRecord<Entries extends v.ObjectEntries>(entries: Entries) {
  const fields = v.pipe(v.custom<UnknownRecord>(isRecord), v.looseObject(entries));
  const known = v.fallback(fields, () => v.parse(fields, {}) as never);
  return known as unknown as v.GenericSchema<unknown, v.InferOutput<v.ObjectSchema<Entries, undefined>>>;
}

const version = v.fallback(v.pipe(v.number(), v.integer(), v.minValue(PERSON_VERSION)), PERSON_VERSION);
const date = v.pipe(v.string(), v.regex(/^\d{4}-(0[1-9]|1[0-2])-(0[1-9]|[12]\d|3[01])$/));
const hijriYear = integerBetween(1400, 1700);
const shortText = (max: number) => v.pipe(v.string(), v.minLength(1), v.maxLength(max));

/** Sorts the list, removes repeats, and keeps the last `most`. */
const sortedUnique = <Value extends string | number>(entry: v.GenericSchema<unknown, Value>, most: number) =>
  v.fallback(
    v.pipe(
      listOf(entry),
      v.transform((list) => [...new Set(list)].sort((a, b) => (a < b ? -1 : 1)).slice(-most)),
    ),
    () => [],
  );

const personSchema = openRecord({
  v: version,
  /** Missed days of Ramadan, and those that the user has made up. */
  fasts: openRecord({
    keptForLater: sortedUnique(date, DATES_MAX),
    daysOffSince: orNull(date),
    madeUp: sortedUnique(date, DATES_MAX),
  }),
  /** The fasted days of Shawwal, and their Hijri year. */
  shawwal: openRecord({ year: orNull(hijriYear), days: sortedUnique(date, DATES_MAX) }),
  companion: openRecord({ firstSeen: orNull(date), eidSeen: sortedUnique(hijriYear, EID_YEARS_MAX) }),
});

const windowKey = v.custom<WindowKey>(
  (key) => typeof key === 'string' && new RegExp(`^\\d{4}-\\d{2}-\\d{2}:(${FARD.join('|')})$`).test(key),
);

/** Silences the adhans for a while. */
const quietSchema = v.pipe(
  v.object({ span: v.picklist(QUIET_SPANS), setAt: v.pipe(v.number(), v.finite()), until: v.number() }),
  v.check(({ span, setAt, until }) => until > setAt && until - setAt <= QUIET_MAX_MS[span]),
);

const ringCount = (size: number) =>
  v.fallback(
    v.pipe(
      v.number(),
      v.finite(),
      v.transform((count) => Math.min(size, Math.max(0, Math.floor(count)))),
    ),
    0,
  );
const [first, second, third] = TASBIH_RINGS;

/** Invitations that the user dismissed, each until the next prayer. */
const notNowSchema = v.fallback(
  v.pipe(
    v.custom<UnknownRecord>(isRecord),
    v.transform(
      (kinds): Record<string, WindowKey> =>
        Object.fromEntries(
          Object.entries(kinds)
            .slice(0, NOT_NOW_MAX)
            .flatMap(([kind, key]) =>
              v.is(shortText(40), kind) && v.is(windowKey, key) ? [[kind, key]] : [],
            ),
        ),
    ),
  ),
  () => ({}),
);

const deviceSchema = openRecord({
  v: version,
  quiet: orNull(quietSchema),
  tasbih: orNull(
    v.object({
      window: windowKey,
      counts: v.pipe(
        v.array(v.unknown()),
        v.length(TASBIH_RINGS.length),
        v.tuple([ringCount(first), ringCount(second), ringCount(third)]),
      ),
    }),
  ),
  notNow: notNowSchema,
  /** The place that the user kept when the app asked whether they had moved. */
  stillHereKept: orNull(shortText(120)),
  timesMovedAsked: v.fallback(v.boolean(), false),
  /** A place and its possible time zones, as last looked up. */
  placeZone: orNull(shortText(120)),
});

export type PersonRecords = v.InferOutput<typeof personSchema>;
export type FastRecords = PersonRecords['fasts'];
export type ShawwalRecord = PersonRecords['shawwal'];
export type CompanionRecord = PersonRecords['companion'];
export type DeviceRecords = v.InferOutput<typeof deviceSchema>;
export type QuietRecord = NonNullable<DeviceRecords['quiet']>;
export type TasbihCounts = NonNullable<DeviceRecords['tasbih']>;

export function migratePersonRecords(value: unknown): PersonRecords {
  const records = v.parse(personSchema, value);
  const { year, days } = records.shawwal;
  return {
    ...records,
    shawwal: { ...records.shawwal, days: year === null ? [] : days.slice(0, SHAWWAL_DAYS) },
  };
}

export function migrateDeviceRecords(value: unknown): DeviceRecords {
  const { todaySound: _ofEarlierBuilds, ...records } = v.parse(deviceSchema, value) as DeviceRecords &
    UnknownRecord;
  return records;
}

export const defaultPersonRecords = () => migratePersonRecords(null);
export const defaultDeviceRecords = () => migrateDeviceRecords(null);

export const quietAt = ({ quiet }: Pick<DeviceRecords, 'quiet'>, at: number): boolean =>
  quiet !== null && quiet.setAt < at && at <= quiet.until;

export function windowKeyAt({ previous }: Pick<PrayerContext, 'previous'>, zone: string): WindowKey {
  return `${placeDateAt(previous.start, zone)}:${previous.prayer}`;
}

export const tasbihFor = ({ tasbih }: DeviceRecords, window: WindowKey): TasbihCounts['counts'] =>
  tasbih?.window === window ? [...tasbih.counts] : [0, 0, 0];

export const putAway = ({ notNow }: DeviceRecords, kind: string, window: WindowKey): boolean =>
  notNow[kind] === window;

/** Removes a quiet time that is over; else returns the same object. */
export const pruneDeviceRecords = (device: DeviceRecords, now: number): DeviceRecords =>
  device.quiet && device.quiet.until < now ? { ...device, quiet: null } : device;
