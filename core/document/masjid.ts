import * as v from 'valibot';
import { FARD, perPrayer } from '@/core/prayer/terms';
import {
  civilDate,
  dateTimeText,
  latitude,
  listOf,
  longitude,
  minuteOfDay,
  nonEmpty,
  nonEmptyRecord,
  oneOf,
  optional,
  orNull,
  record,
  trimmedText,
  truncatedName,
  truncatedText,
  zoneName,
} from './fields';
import {
  IQAMAH_CHIME_OPTIONS,
  MASJID_ADDRESS_MAX,
  MASJID_CONFIDENCES,
  MASJID_EMAIL_MAX,
  MASJID_NAME_MAX,
  MASJID_PHONE_MAX,
  MASJID_RELATIONS,
  MASJID_URL_MAX,
  SAVED_MASJIDS_MAX,
} from './masjid-terms';
import {
  eidMirror,
  eidSessionsSchema,
  type FridaySettings,
  fridayRecordSchema,
  fridaySchema,
  iqamahChangesSchema,
  iqamahRuleSchema,
  iqamahRulesSchema,
  jumuahSessionsSchema,
  listedAdhanSchema,
  masjidEidSchema,
} from './masjid-times';

// How masjids are stored: the user's own, the one for today, and those followed before.

const website = orNull(nonEmpty(truncatedText(MASJID_URL_MAX)));

/** `id` is the masjid's entry in the directory. */
export type MasjidPlace = v.InferOutput<typeof masjidPlaceSchema>;
const placeFields = {
  id: orNull(v.string()),
  name: v.pipe(v.string(), truncatedName(MASJID_NAME_MAX)),
  lat: latitude,
  lng: longitude,
  website,
};
const masjidPlaceSchema = v.object(placeFields);
export const masjidPlace = v.parser(orNull(masjidPlaceSchema));

/** The website that the timetable is read from, with the last success and the last failure. */
export type MasjidSource = v.InferOutput<typeof masjidSourceSchema>;
const masjidSourceSchema = v.pipe(
  record({
    url: v.pipe(v.string(), v.regex(/^https?:\/\//i), v.maxLength(MASJID_URL_MAX)),
    vendor: v.pipe(v.string(), truncatedText(30)),
    name: truncatedName(MASJID_NAME_MAX),
    fetchedAt: dateTimeText,
    confidence: oneOf(MASJID_CONFIDENCES, 'page'),
    failedAt: optional(dateTimeText),
    failure: optional(v.pipe(v.string(), v.regex(/^[a-z-]{1,30}$/))),
    /** The last date in the source's timetable, for each prayer. */
    validUntil: optional(nonEmptyRecord(perPrayer(() => optional(civilDate)))),
  }),
  v.transform(({ failedAt, failure, ...source }) =>
    failedAt && failure ? { ...source, failedAt, failure } : source,
  ),
);

/**
 * The parts of the timetable that the user replaced with their own times, each since a date. The source's current times
 * are kept with them, so that the user can go back to the masjid's.
 */
export type MasjidMarks = v.InferOutput<typeof masjidMarksSchema>;
const masjidMarksSchema = nonEmptyRecord({
  ...perPrayer((prayer) =>
    optional(
      v.object({
        since: civilDate,
        rule: orNull(
          v.pipe(
            iqamahRuleSchema,
            v.check(({ mode }) => mode !== 'off'),
          ),
        ),
        changes: v.pipe(
          iqamahChangesSchema,
          v.transform((changes) => changes.filter((change) => change.prayer === prayer)),
        ),
      }),
    ),
  ),
  jumuah: optional(v.object({ since: civilDate, sessions: jumuahSessionsSchema })),
  eid: optional(
    record({
      since: civilDate,
      minutes: orNull(minuteOfDay),
      sessions: optional(v.pipe(eidSessionsSchema, v.nonEmpty())),
    }),
  ),
  taraweeh: optional(v.object({ since: civilDate, minutes: orNull(minuteOfDay) })),
});

/** Details of a masjid that the user added by hand. */
export type MasjidAdded = v.InferOutput<typeof masjidAddedSchema>;
const optionalText = (max: number) => optional(nonEmpty(trimmedText(max)));
const masjidAddedSchema = record({
  at: dateTimeText,
  /** Whether the user allows sending it to the directory. */
  shared: v.fallback(v.boolean(), false),
  /** The directory's id for it, once it was sent. */
  submission: orNull(nonEmpty(truncatedText(80))),
  address: optionalText(MASJID_ADDRESS_MAX),
  link: optionalText(MASJID_URL_MAX),
  /** One letter for each facility. */
  facilities: optional(
    nonEmpty(
      v.pipe(
        trimmedText(20),
        v.transform((letters) => letters.replace(/[^a-z]/g, '')),
      ),
    ),
  ),
  phone: optionalText(MASJID_PHONE_MAX),
  relation: optional(v.picklist(MASJID_RELATIONS)),
  email: optionalText(MASJID_EMAIL_MAX),
});
export const masjidAdded = v.parser(orNull(masjidAddedSchema));

export type MasjidState = v.InferOutput<typeof masjidFieldsSchema>;
const masjidFieldsSchema = record({
  iqamah: iqamahRulesSchema,
  /** Sorted by date. */
  changes: iqamahChangesSchema,
  source: orNull(masjidSourceSchema),
  /** Plays a soft chime so many minutes before the iqamah. The user's choice: it stays when they change the masjid. */
  chimeMinutes: oneOf(IQAMAH_CHIME_OPTIONS, 10),
  /** The minute of the user's eid prayer. */
  eidPrayer: orNull(minuteOfDay),
  place: orNull(masjidPlaceSchema),
  added: optional(masjidAddedSchema),
  zone: optional(zoneName),
  marks: optional(masjidMarksSchema),
  listedAdhan: optional(listedAdhanSchema),
  /** Dropped unless it agrees with `eidPrayer`. */
  eid: optional(masjidEidSchema),
  /** A masjid of the directory whose position isn't known. */
  unplaced: optional(v.object({ id: nonEmpty(truncatedText(80)), website })),
  /** The address of its site, if the user removed it: the app doesn't read it again by itself. */
  removedSite: optional(nonEmpty(truncatedText(MASJID_URL_MAX))),
});

const masjidRecordSchema: v.GenericSchema<unknown, MasjidState> = v.pipe(
  masjidFieldsSchema,
  v.transform(({ eid, ...masjid }) =>
    eid && eidMirror(eid) === masjid.eidPrayer ? { ...masjid, eid } : masjid,
  ),
);
export const masjidSchema = v.fallback(masjidRecordSchema, () => noMasjid());
export const masjidOf = v.parser(masjidSchema);

/** No masjid, or one without any details yet. */
export const noMasjid = (): MasjidState => v.parse(masjidFieldsSchema, {});

export const iqamahKnown = ({ iqamah }: MasjidState) => FARD.some((prayer) => iqamah[prayer].mode !== 'off');

/** Whether the user has a masjid. Its times alone are enough: they can be typed without a name. */
export function hasMasjid({ masjid, friday }: { masjid: MasjidState; friday: FridaySettings }): boolean {
  return Boolean(friday.masjid || masjid.place || friday.sessions.length > 0 || iqamahKnown(masjid));
}

/** A masjid that the user followed before, with all that they typed for it. */
export type SavedMasjid = v.InferOutput<typeof savedMasjidSchema>;
const savedMasjidSchema = v.pipe(
  v.object({
    masjid: masjidRecordSchema,
    friday: fridaySchema,
    taraweeh: orNull(minuteOfDay),
    savedAt: dateTimeText,
  }),
  v.check((saved) => hasMasjid(saved) || saved.masjid.source !== null),
);
export const savedMasjidsSchema = v.pipe(
  listOf(savedMasjidSchema),
  v.transform((saved) => saved.slice(-SAVED_MASJIDS_MAX)),
);
export const savedMasjids = v.parser(savedMasjidsSchema);

/** A masjid that the user follows instead of their own, until a date. */
export type MasjidToday = v.InferOutput<typeof masjidTodayFieldsSchema>;
const masjidTodayFieldsSchema = record({
  ...placeFields,
  id: v.pipe(v.string(), v.nonEmpty()),
  until: civilDate,
  /** Null until its timetable has been read. */
  masjid: orNull(masjidRecordSchema),
  friday: orNull(
    v.pipe(
      fridayRecordSchema,
      v.transform(
        ({ masjid, sessions }): Pick<FridaySettings, 'masjid' | 'sessions'> => ({ masjid, sessions }),
      ),
    ),
  ),
  zone: optional(zoneName),
});
export const masjidTodaySchema = orNull(masjidTodayFieldsSchema);
export const masjidToday = v.parser(masjidTodaySchema);
