import * as v from 'valibot';
import { FARD, perPrayer } from '@/core/prayer/terms';
import {
  anyArray,
  civilDate,
  latitude,
  listOf,
  longitude,
  minuteOfDay,
  nonEmptyRecord,
  optional,
  orNull,
  roundedBetween,
  trimmedText,
  truncatedName,
} from './fields';
import {
  EID_NOTES_MAX,
  EID_OCCASIONS,
  EID_SESSIONS_MAX,
  EID_VENUE_NAME_MAX,
  IQAMAH_AFTER_MAX,
  IQAMAH_CHANGES_MAX,
  type IqamahMode,
  JUMUAH_LABEL_MAX,
  JUMUAH_SESSIONS_MAX,
  LISTED_ADHAN_DAYS,
  MASJID_ADDRESS_MAX,
  MASJID_NAME_MAX,
} from './masjid-terms';
import { HIJRI_YEAR_MAX, HIJRI_YEAR_MIN } from './terms';

// The timetable of a masjid. All minutes are minutes after midnight on the masjid's own clock.

/** `minutes` counts from the adhan ("after") or from midnight ("at"). "off" keeps its last value. */
export type IqamahRule = { mode: IqamahMode; minutes: number };

export const noIqamah = (): IqamahRule => ({ mode: 'off', minutes: 10 });

export const iqamahRuleSchema: v.GenericSchema<unknown, IqamahRule> = v.fallback(
  v.union([
    v.object({ mode: v.literal('at'), minutes: minuteOfDay }),
    v.object({ mode: v.literal('after'), minutes: roundedBetween(0, IQAMAH_AFTER_MAX) }),
    v.object({
      mode: v.fallback(v.literal('off'), 'off'),
      minutes: v.fallback(roundedBetween(0, IQAMAH_AFTER_MAX), noIqamah().minutes),
    }),
  ]),
  noIqamah,
);
export const iqamahRule = v.parser(iqamahRuleSchema);

export const iqamahRulesSchema = v.fallback(v.object(perPrayer(() => iqamahRuleSchema)), () =>
  perPrayer(noIqamah),
);

/** A new rule for a prayer, from a date on. */
export type IqamahChange = v.InferOutput<typeof iqamahChangeSchema>;
const iqamahChangeSchema = v.object({ from: civilDate, prayer: v.picklist(FARD), rule: iqamahRuleSchema });

export const iqamahChangesSchema = v.pipe(
  listOf(iqamahChangeSchema),
  v.transform((changes) => sortByDate(changes).slice(0, IQAMAH_CHANGES_MAX)),
);
export const iqamahChanges = v.parser(iqamahChangesSchema);

export const sortByDate = (changes: readonly IqamahChange[]): IqamahChange[] =>
  [...changes].sort((a, b) => (a.from === b.from ? 0 : a.from < b.from ? -1 : 1));

/** The masjid's own adhan times as minutes of the day, one for each day from a date on. */
export type ListedAdhan = v.InferOutput<typeof listedAdhanSchema>;
const readMinute = v.parser(orNull(minuteOfDay));
const isMinute = (value: unknown): value is number =>
  Number.isInteger(value) && (value as number) >= 0 && (value as number) < 1440;
const listedMinutes = v.pipe(
  anyArray,
  // Many saved masjids have thousands of these: only values that need cleaning go through the schema.
  v.transform((days) =>
    days.slice(0, LISTED_ADHAN_DAYS).map((day) => (isMinute(day) ? day : readMinute(day))),
  ),
  v.check((days) => days.some((minute) => minute !== null)),
);
export const listedAdhanSchema = v.object({
  from: civilDate,
  times: nonEmptyRecord(perPrayer(() => optional(listedMinutes))),
});

/** One Friday session, with at least one of its two times. */
export type JumuahSession = v.InferOutput<typeof jumuahSessionSchema>;
const jumuahSessionSchema = v.pipe(
  v.object({
    khutbah: orNull(minuteOfDay),
    prayer: orNull(minuteOfDay),
    label: trimmedText(JUMUAH_LABEL_MAX),
  }),
  v.check(({ khutbah, prayer }) => khutbah !== null || prayer !== null),
);
export const jumuahSessionsSchema = v.pipe(
  listOf(jumuahSessionSchema),
  v.transform((sessions) =>
    sessions.sort((a, b) => jumuahSessionStart(a) - jumuahSessionStart(b)).slice(0, JUMUAH_SESSIONS_MAX),
  ),
);

const KHUTBAH_MINUTES = 30;

export const jumuahSessionStart = ({ khutbah, prayer }: JumuahSession): number => khutbah ?? prayer ?? 0;
/** When the prayer begins, estimated if only the khutbah's time is known. */
export const jumuahSessionPrayer = ({ khutbah, prayer }: JumuahSession): number =>
  prayer ?? (khutbah ?? 0) + KHUTBAH_MINUTES;

/** Reads the stored Friday sessions. Earlier builds had a single one, with its times beside the masjid's name. */
export function sanitizeJumuahSessions(friday: Record<string, unknown>): JumuahSession[] {
  const { sessions, khutbah, prayer } = friday;
  return v.parse(jumuahSessionsSchema, Array.isArray(sessions) ? sessions : [{ khutbah, prayer }]);
}

/** The masjid's name and Friday sessions. `khutbah` and `prayer` repeat the first session. */
export type FridaySettings = {
  masjid: string;
  sessions: JumuahSession[];
  khutbah: number | null;
  prayer: number | null;
};

export const createFriday = (masjid: string, sessions: JumuahSession[]): FridaySettings => ({
  masjid,
  sessions,
  ...fridayMirror(sessions),
});

export const fridayMirror = ([first]: readonly JumuahSession[]) => ({
  khutbah: first?.khutbah ?? null,
  prayer: first?.prayer ?? null,
});

export const fridayRecordSchema: v.GenericSchema<unknown, FridaySettings> = v.pipe(
  v.looseObject({ masjid: truncatedName(MASJID_NAME_MAX) }),
  v.transform((stored) => createFriday(stored.masjid, sanitizeJumuahSessions(stored))),
);
export const fridaySchema = v.fallback(fridayRecordSchema, () => createFriday('', []));
export const fridayOf = v.parser(fridaySchema);

/** Where an eid prayer is held, if not at the masjid. */
export type EidVenue = v.InferOutput<typeof eidVenueSchema>;
const eidVenueSchema = v.pipe(
  v.object({
    name: trimmedText(EID_VENUE_NAME_MAX),
    address: trimmedText(MASJID_ADDRESS_MAX),
    lat: orNull(latitude),
    lng: orNull(longitude),
    outdoor: orNull(v.boolean()),
    notes: trimmedText(EID_NOTES_MAX),
  }),
  v.check(({ name, address }) => Boolean(name || address)),
  v.transform((venue) =>
    venue.lat === null || venue.lng === null ? { ...venue, lat: null, lng: null } : venue,
  ),
);
export const eidVenue = v.parser(orNull(eidVenueSchema));

export type EidSession = v.InferOutput<typeof eidSessionSchema>;
const eidSessionSchema = v.object({
  prayer: minuteOfDay,
  takbirat: orNull(minuteOfDay),
  label: trimmedText(JUMUAH_LABEL_MAX),
  venue: orNull(eidVenueSchema),
});
export const eidSessionsSchema = v.pipe(
  listOf(eidSessionSchema),
  v.transform((sessions) => sessions.sort((a, b) => a.prayer - b.prayer).slice(0, EID_SESSIONS_MAX)),
);
export const eidSessions = v.parser(eidSessionsSchema);

/** `going` is the index of the session that the user goes to; null means the first. */
export type MasjidEid = v.InferOutput<typeof masjidEidSchema>;
export const masjidEidSchema = v.pipe(
  v.object({
    sessions: eidSessionsSchema,
    going: orNull(roundedBetween(0, EID_SESSIONS_MAX - 1)),
    announced: orNull(
      v.object({
        occasion: v.picklist(EID_OCCASIONS),
        year: roundedBetween(HIJRI_YEAR_MIN, HIJRI_YEAR_MAX),
        day: orNull(civilDate),
      }),
    ),
  }),
  v.transform((eid) => ({ ...eid, going: eid.sessions[eid.going ?? -1] ? eid.going : null })),
);
export type EidAnnouncement = MasjidEid['announced'];

export function eidGoingIndex({ sessions, going }: Pick<MasjidEid, 'sessions' | 'going'>): number | null {
  if (sessions.length === 0) return null;
  return going !== null && sessions[going] ? going : 0;
}

/** The minute of the user's eid prayer. */
export function eidMirror(eid: Pick<MasjidEid, 'sessions' | 'going'>): number | null {
  const index = eidGoingIndex(eid);
  return index === null ? null : eid.sessions[index].prayer;
}
