import * as v from 'valibot';
import {
  anyArray,
  civilDate,
  dateTimeText,
  minuteOfDay,
  nonEmptyRecord,
  oneOf,
  optional,
  orNull,
  record,
  truncatedName,
  truncatedText,
  zoneName,
} from '@/core/document/fields';
import { LISTED_ADHAN_DAYS, MASJID_CONFIDENCES, MASJID_NAME_MAX } from '@/core/document/masjid-terms';
import { iqamahChangesSchema, iqamahRuleSchema, jumuahSessionsSchema } from '@/core/document/masjid-times';
import { isRecord } from '@/core/json';
import { type CivilDate, placeDateAt } from '@/core/prayer/civil-date';
import { FARD, type PerPrayer, perPrayer } from '@/core/prayer/terms';
import { MASJID_SERVICE } from '@/core/text/addresses';

// The masjid service reads the websites of masjids, so its answers come from strangers' pages. Each field is checked,
// and an answer without `vendor` and `fetchedAt` is refused.

/** A masjid's timetable, as the service read it. Minutes are on the masjid's own clock. */
export type MasjidRecord = v.InferOutput<typeof masjidRecordSchema>;

/** The adhan of one day, of those prayers that the masjid lists. */
type AdhanRow = { date: CivilDate } & Partial<PerPrayer<number>>;

const VENDOR_MAX = 30;
const WARNINGS_MAX = 10;
const WARNING_LENGTH_MAX = 200;

const adhanRow = v.parser(record(perPrayer(() => optional(minuteOfDay))));
const isDate = (value: unknown): value is CivilDate => v.is(civilDate, value);

/** Days may be missing; one that doesn't follow the last is dropped. */
const adhanRows = v.pipe(
  anyArray,
  v.transform((list) => {
    const rows: AdhanRow[] = [];
    for (const row of list) {
      if (rows.length === LISTED_ADHAN_DAYS) break;
      if (!isRecord(row) || !isDate(row.date) || row.date <= (rows.at(-1)?.date ?? '')) continue;
      rows.push({ ...adhanRow(row), date: row.date });
    }
    return rows;
  }),
  v.nonEmpty(),
);

const masjidRecordSchema = record({
  /** The kind of site or feed that publishes the timetable. */
  vendor: v.pipe(v.string(), truncatedText(VENDOR_MAX)),
  fetchedAt: dateTimeText,
  name: truncatedName(MASJID_NAME_MAX),
  /** Of the prayers that the site gives. */
  iqamah: v.fallback(record(perPrayer(() => v.optional(iqamahRuleSchema))), {}),
  changes: iqamahChangesSchema,
  jumuah: jumuahSessionsSchema,
  eidPrayer: orNull(minuteOfDay),
  taraweeh: orNull(minuteOfDay),
  confidence: oneOf(MASJID_CONFIDENCES, 'page'),
  /** What could not be read, in words. */
  warnings: v.fallback(
    v.pipe(
      anyArray,
      v.transform((list) =>
        list
          .filter((text) => typeof text === 'string')
          .slice(0, WARNINGS_MAX)
          .map((text) => text.slice(0, WARNING_LENGTH_MAX)),
      ),
    ),
    () => [],
  ),
  validUntil: optional(nonEmptyRecord(perPrayer(() => optional(civilDate)))),
  adhan: optional(adhanRows),
  zone: optional(zoneName),
});

export function parseMasjidRecord(json: unknown): MasjidRecord | null {
  const read = v.safeParse(masjidRecordSchema, json);
  return read.success ? read.output : null;
}

/** Eid and taraweeh alone are no timetable. */
export const masjidRecordHasTimes = ({ iqamah, changes, jumuah }: MasjidRecord) =>
  FARD.some((prayer) => iqamah[prayer]) || changes.length > 0 || jumuah.length > 0;

/** `error` is the service's code, or "network" when there was no usable answer. */
export type MasjidLookupResult =
  { ok: true; record: MasjidRecord } | { ok: false; error: string; message?: string };

/** What came back for a JSON request: `error` says why it failed, and its body may tell more. */
export type JsonAnswer = { body: unknown; error?: string };
type GetJson = (address: string) => Promise<JsonAnswer>;

export const masjidLookupUrl = (site: string, day: CivilDate) =>
  `${MASJID_SERVICE}/v1/masjid?url=${encodeURIComponent(site)}&day=${encodeURIComponent(day)}`;

/** Reads a masjid's site, and changes nothing. The timetable begins with the date that it is in `zone`. */
export async function lookupMasjidRecord(
  site: string,
  now: Date,
  zone: string,
  getJson: GetJson,
): Promise<MasjidLookupResult> {
  const { body, error } = await getJson(masjidLookupUrl(site, placeDateAt(now, zone)));
  const found = error === undefined ? parseMasjidRecord(body) : null;
  if (found) return masjidRecordHasTimes(found) ? { ok: true, record: found } : refused('nothing-found');
  if (isRecord(body) && typeof body.error === 'string') {
    return refused(body.error, typeof body.message === 'string' ? body.message : undefined);
  }
  return refused('network', error ?? 'no answer');
}

const refused = (error: string, message?: string): MasjidLookupResult => ({
  ok: false,
  error,
  ...(message !== undefined && { message }),
});
