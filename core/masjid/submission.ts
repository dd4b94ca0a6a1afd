import * as v from 'valibot';
import type { Settings } from '@/core/document/document';
import { numberBetween, orNull } from '@/core/document/fields';
import {
  MASJID_ADDRESS_MAX,
  MASJID_EMAIL_MAX,
  MASJID_NAME_MAX,
  MASJID_PHONE_MAX,
  MASJID_RELATIONS,
  MASJID_URL_MAX,
  type MasjidRelation,
} from '@/core/document/masjid-terms';
import {
  type IqamahRule,
  iqamahRule,
  type JumuahSession,
  sanitizeJumuahSessions,
} from '@/core/document/masjid-times';
import { isRecord } from '@/core/json';
import type { CivilDate } from '@/core/prayer/civil-date';
import { FARD, type FardPrayer, type PerPrayer } from '@/core/prayer/terms';
import { MASJID_SERVICE } from '@/core/text/addresses';
import { facilitiesOf, facilityLetters } from './facilities';

// A masjid that the user added and shares is sent to the masjid service, where people review it before others see it.

export const MASJID_SUBMISSIONS_URL = `${MASJID_SERVICE}/v1/submissions`;
export const MASJID_CONFIG_URL = `${MASJID_SERVICE}/v1/config`;
export const SUBMISSION_DEVICE_HEADER = 'x-velmo-device';
export const SUBMISSION_MAX_BYTES = 16_384;
export const SUBMISSION_PHOTO_MAX_BYTES = 1_500_000;
const NEAR_MAX = 80;

/** One "@", no blanks, and a dot with text around it in what follows. */
const EMAIL_SHAPE = /^[^@\s]+@[^@\s]+\.[^@\s]+$/;
export const isEmail = (text: string) => EMAIL_SHAPE.test(text);

export type SubmissionTimes = {
  typedOn: CivilDate;
  iqamah: Partial<PerPrayer<IqamahRule>>;
  jumuah: JumuahSession[];
};

export type MasjidSubmission = {
  v: 1;
  id: string;
  /** A random id of this phone, by which the service limits how much a phone can send. */
  device: string;
  name: string;
  lat: number | null;
  lng: number | null;
  address: string;
  /** What the user's own place is called. */
  near: string;
  link: string;
  facilities: string;
  phone: string;
  relation: MasjidRelation | null;
  email: string;
  /** A photo of the timetable follows. */
  photo: boolean;
  times: SubmissionTimes | null;
};

/** Whether the service wants the times that the user typed. */
export type SubmissionConfig = { shareTypedTimes: boolean };

export const parseSubmissionConfig = (json: unknown): SubmissionConfig => ({
  shareTypedTimes: isRecord(json) && json.shareTypedTimes === true,
});

/** What is sent of the masjid that the user added. Null for a private one, and for one without a place. */
export function submissionFor(
  { masjid, friday, location }: Settings,
  { id, device }: Pick<MasjidSubmission, 'id' | 'device'>,
  { shareTypedTimes }: SubmissionConfig,
  photo: boolean,
  typedOn: CivilDate,
): MasjidSubmission | null {
  const { added, place, source, iqamah } = masjid;
  if (!added?.shared || !friday.masjid || !(place || added.address)) return null;
  const typed = FARD.filter((prayer) => iqamah[prayer].mode !== 'off');
  const has = shareTypedTimes && !source && typed.length + friday.sessions.length > 0;
  const rules = Object.fromEntries(typed.map((prayer) => [prayer, iqamah[prayer]]));
  return {
    v: 1,
    id,
    device,
    name: friday.masjid,
    lat: place?.lat ?? null,
    lng: place?.lng ?? null,
    address: added.address ?? '',
    near: location.label,
    link: added.link ?? '',
    facilities: added.facilities ?? '',
    phone: added.phone ?? '',
    relation: added.relation ?? null,
    email: added.email ?? '',
    photo,
    times: has ? { typedOn, iqamah: rules, jumuah: friday.sessions } : null,
  };
}

const plainText = (max: number) =>
  v.fallback(
    v.pipe(
      v.string(),
      v.transform((text) =>
        text
          .replace(/[\p{Cc}\s]+/gu, ' ')
          .trim()
          .slice(0, max),
      ),
    ),
    '',
  );
const hex = (least: number, most = least) =>
  v.pipe(v.string(), v.regex(new RegExp(`^[0-9a-f]{${least},${most}}$`)));

const timesSchema = v.pipe(
  v.object({
    typedOn: v.pipe(v.string(), v.regex(/^\d{4}-\d{2}-\d{2}$/)),
    iqamah: v.fallback(v.record(v.string(), v.unknown()), {}),
    jumuah: v.fallback(v.array(v.unknown()), []),
  }),
  v.transform(({ typedOn, iqamah, jumuah }): SubmissionTimes => {
    const rules = FARD.map((prayer): [FardPrayer, IqamahRule] => [prayer, iqamahRule(iqamah[prayer])]);
    return {
      typedOn,
      iqamah: Object.fromEntries(rules.filter(([, { mode }]) => mode !== 'off')),
      jumuah: sanitizeJumuahSessions({ sessions: jumuah }),
    };
  }),
  v.check(({ iqamah, jumuah }) => Object.keys(iqamah).length + jumuah.length > 0),
);

const submissionSchema = v.pipe(
  v.object({
    v: v.literal(1),
    id: hex(12),
    device: hex(16, 64),
    name: v.pipe(v.string(), plainText(MASJID_NAME_MAX), v.nonEmpty()),
    lat: orNull(numberBetween(-90, 90)),
    lng: orNull(numberBetween(-180, 180)),
    address: plainText(MASJID_ADDRESS_MAX),
    near: plainText(NEAR_MAX),
    link: plainText(MASJID_URL_MAX),
    facilities: v.pipe(
      plainText(40),
      v.transform((letters) => facilityLetters(facilitiesOf(letters))),
    ),
    phone: plainText(MASJID_PHONE_MAX),
    relation: orNull(v.picklist(MASJID_RELATIONS)),
    email: v.pipe(
      plainText(MASJID_EMAIL_MAX),
      v.transform((email) => (isEmail(email) ? email : '')),
    ),
    photo: v.fallback(v.literal(true), false as never),
    times: orNull(timesSchema),
  }),
  v.transform((sent): MasjidSubmission => {
    const { lat, lng } = sent;
    if (lat === null || lng === null) return { ...sent, lat: null, lng: null };
    return { ...sent, lat: rounded(lat), lng: rounded(lng) };
  }),
  v.check(({ lat, address }) => lat !== null || address !== ''),
);

/** For the service: a received submission, cleaned. Null if it can't be reviewed. */
export function parseMasjidSubmission(json: unknown): MasjidSubmission | null {
  const read = v.safeParse(submissionSchema, json);
  return read.success ? read.output : null;
}

const rounded = (degrees: number) => Math.round(degrees * 100_000) / 100_000;
