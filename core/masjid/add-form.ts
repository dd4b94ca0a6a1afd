import type { Settings } from '@/core/document/document';
import { noMasjid } from '@/core/document/masjid';
import { IQAMAH_AFTER_MAX, MASJID_URL_MAX, type MasjidRelation } from '@/core/document/masjid-terms';
import { type GeoPoint, parseDegrees } from '@/core/prayer/geo';
import { FARD, type PerPrayer, perPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { type Facility, facilityLetters } from './facilities';
import { hasTime, type IqamahValue, type JumuahTimes } from './iqamah-edit';
import type { MasjidAddDraft } from './saved';
import { isEmail } from './submission';
import { normalizeMasjidUrl } from './web-address';

/** The fields of the form that adds a masjid. */
export type MasjidAddFields = {
  name: string;
  where: 'here' | 'coords' | 'address' | null;
  /** The phone's position, once it was found. */
  here: (GeoPoint & { label: string }) | null;
  latitude: string;
  longitude: string;
  address: string;
  /** Open to the public, and so sent for review. */
  shared: boolean;
  link: string;
  iqamah: PerPrayer<IqamahValue | null>;
  jumuah: readonly JumuahTimes[];
  photo: { bytes: number } | null;
  facilities: readonly Facility[];
  phone: string;
  relation: MasjidRelation | null;
  email: string;
};

export const emptyForm = (name = ''): MasjidAddFields => ({
  name,
  where: null,
  here: null,
  latitude: '',
  longitude: '',
  address: '',
  shared: true,
  link: '',
  iqamah: perPrayer(() => null),
  jumuah: [],
  photo: null,
  facilities: [],
  phone: '',
  relation: null,
  email: '',
});

/** The settings to check the typed times with. The user's present masjid can be in another city, with another clock. */
export const withoutMasjid = (settings: Settings): Settings => ({ ...settings, masjid: noMasjid() });

/** The masjid's position, if the form has one. */
export function formPoint({ where, here, latitude, longitude }: MasjidAddFields): GeoPoint | null {
  if (where === 'here') return here && { lat: here.lat, lng: here.lng };
  if (where !== 'coords') return null;
  const [lat, lng] = [parseDegrees(latitude, 90), parseDegrees(longitude, 180)];
  return lat === null || lng === null ? null : { lat, lng };
}

/** The first required field that is empty, or null. */
export function firstMissing(fields: MasjidAddFields): 'name' | 'where' | null {
  if (!fields.name.trim()) return 'name';
  const hasPlace = fields.where === 'address' ? fields.address.trim() !== '' : formPoint(fields) !== null;
  return hasPlace ? null : 'where';
}

export function formDraft(fields: MasjidAddFields): MasjidAddDraft {
  const { where, shared, relation, iqamah, jumuah } = fields;
  const link = fields.link.trim();
  const email = fields.email.trim();
  const rules = FARD.flatMap((prayer) => {
    const rule = iqamah[prayer];
    if (!rule) return [];
    const minutes = rule.mode === 'after' ? Math.min(IQAMAH_AFTER_MAX, rule.minutes) : rule.minutes;
    return [[prayer, { ...rule, minutes }]];
  });
  return {
    shared,
    relation,
    place: formPoint(fields),
    name: fields.name.trim(),
    address: where === 'address' ? fields.address.trim() : '',
    link: normalizeMasjidUrl(link) ?? (link.slice(0, MASJID_URL_MAX) || null),
    iqamah: Object.fromEntries(rules),
    jumuah: jumuah.filter(hasTime).map((times) => ({ ...times, label: '' })),
    facilities: facilityLetters(fields.facilities),
    phone: fields.phone.trim(),
    email: isEmail(email) ? email : '',
  };
}

export const emailDropped = ({ email }: Pick<MasjidAddFields, 'email'>) =>
  email.trim() !== '' && !isEmail(email.trim());

const typedTimes = ({ iqamah, jumuah }: MasjidAddFields) =>
  FARD.filter((prayer) => iqamah[prayer]).length + jumuah.length;

/** Whether the user has entered anything that would be lost by leaving. */
export function formHasContent(fields: MasjidAddFields): boolean {
  const { name, latitude, longitude, address, link, phone, email } = fields;
  return (
    [name, latitude, longitude, address, link, phone, email].some((text) => text.trim() !== '') ||
    typedTimes(fields) > 0 ||
    fields.facilities.length > 0 ||
    fields.photo !== null ||
    fields.relation !== null ||
    !fields.shared
  );
}

type SentPart =
  'name' | 'address' | 'point' | 'link' | 'facilities' | 'phone' | 'relation' | 'email' | 'photo';

/** The parts of the form that are sent to the service. */
export function sentParts(fields: MasjidAddFields): SentPart[] {
  if (!fields.shared) return [];
  const { where, link, facilities, phone, relation, email, photo } = fields;
  const parts: [SentPart, boolean][] = [
    ['name', true],
    ['address', where === 'address'],
    ['point', where === 'here' || where === 'coords'],
    ['link', link.trim() !== ''],
    ['facilities', facilities.length > 0],
    ['phone', phone.trim() !== ''],
    ['relation', relation !== null],
    ['email', isEmail(email.trim())],
    ['photo', photo !== null],
  ];
  return parts.filter(([, sent]) => sent).map(([part]) => part);
}

/** Says in full what is saved on the phone and what is sent. */
export function sendsNote(
  fields: MasjidAddFields,
  place: string,
  shareTypedTimes: boolean,
  now: Date,
  i18n: I18n,
): string {
  const { t } = i18n;
  if (!fields.shared) return t('masjidAdd.note.private');
  const parts = sentParts(fields).map((part) => t(`mtab.add.part.${part}`));
  const last = parts.pop() ?? '';
  const read = normalizeMasjidUrl(fields.link) !== null;
  const go = read ? 'mtab.add.times.goUnlessRead' : 'mtab.add.times.go';
  return t(place ? 'mtab.add.sends' : 'mtab.add.sendsNoPlace', {
    parts: parts.length > 0 ? `${parts.join(', ')} ${t('mtab.add.and')} ${last}` : last,
    times: shareTypedTimes ? t(go, { date: i18n.date(now) }) : t('mtab.add.times.stay'),
  });
}
