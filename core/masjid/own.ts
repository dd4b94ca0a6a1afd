import type { Settings } from '@/core/document/document';
import { type MasjidState, type MasjidToday, noMasjid } from '@/core/document/masjid';
import { type FridaySettings, fridayWith, type JumuahSession } from '@/core/document/masjid-times';
import { placeDateAt, zoneNameOf } from '@/core/prayer/civil-date';
import type { GeoPoint } from '@/core/prayer/geo';
import { applyMasjidRecord, withReadUnderTyped } from './apply';
import { type DirectoryMasjid, type MasjidPack, masjidById, pointOf } from './directory';
import { effectiveMasjid, hasMasjid, masjidKey, masjidTodayActive, savedMasjidKey } from './in-force';
import type { MasjidRecord } from './record';
import {
  type DirectoryChoice,
  isDirectoryMasjid,
  masjidListed,
  withDefaultFromSaved,
  withDirectoryDefault,
  withSavedDefault,
} from './saved';
import { normalizeMasjidUrl, sameSite } from './web-address';

type MasjidTimes = { masjid: MasjidState; friday: FridaySettings };

/** One of the masjids that the user follows or has followed. */
export type OwnMasjid = MasjidTimes & {
  kind: 'default' | 'today' | 'saved';
  key: string;
  name: string;
  /** Its entry in the directory. */
  id: string | null;
  point: GeoPoint | null;
  website: string | null;
  /** Its times hold now. */
  isToday: boolean;
};

/** The user's own masjid, the one of today, and those followed before, the latest first. */
export function yourMasjids(settings: Settings, now: Date): OwnMasjid[] {
  const { masjid, friday, savedMasjids } = settings;
  const inForce = effectiveMasjid(settings, now);
  const { today } = inForce;
  const names = (own: OwnMasjid) => today !== null && (own.key === today.id || own.id === today.id);
  const known: OwnMasjid[] = [
    ...(hasMasjid(settings)
      ? [ownOf('default', masjidKey(masjid, friday), { masjid, friday }, !today && inForce.away === null)]
      : []),
    ...savedMasjids
      .toSorted((a, b) => b.savedAt.localeCompare(a.savedAt))
      .map((saved) => ownOf('saved', savedMasjidKey(saved), saved, false)),
  ].map((own) => (names(own) ? { ...own, isToday: true } : own));
  if (!today || known.some(names)) return known;

  const { id, name, lat, lng, website } = today;
  const visited: OwnMasjid = {
    kind: 'today',
    key: `id:${id}`,
    name,
    id,
    point: { lat, lng },
    website,
    isToday: true,
    masjid: inForce.masjid,
    friday: inForce.friday,
  };
  return known[0]?.kind === 'default' ? [known[0], visited, ...known.slice(1)] : [visited, ...known];
}

function ownOf(
  kind: 'default' | 'saved',
  key: string,
  { masjid, friday }: MasjidTimes,
  isToday: boolean,
): OwnMasjid {
  const { place, unplaced } = masjid;
  return {
    kind,
    key,
    name: friday.masjid,
    masjid,
    friday,
    isToday,
    id: place?.id ?? unplaced?.id ?? null,
    point: place && { lat: place.lat, lng: place.lng },
    website: masjidSite(masjid),
  };
}

/** The masjid's web address, if it can be opened and read. */
export function masjidSite({ place, unplaced, added, source }: MasjidState): string | null {
  const listed = place?.website ?? unplaced?.website ?? added?.link ?? source?.url;
  return listed ? normalizeMasjidUrl(listed) : null;
}

/** What the page of a masjid shows; `own` is null for one that only the directory knows. */
export type PageTarget = Omit<OwnMasjid, 'kind' | 'id' | 'masjid' | 'friday'> & {
  kind: OwnMasjid['kind'] | 'directory';
  entry: DirectoryMasjid | null;
  own: MasjidTimes | null;
};

export function pageTarget(
  settings: Settings,
  pack: MasjidPack | null,
  { key, id }: { key?: string; id?: string },
  now: Date,
): PageTarget | null {
  const all = yourMasjids(settings, now);
  const asked = id ?? (key?.startsWith('id:') ? key.slice('id:'.length) : null);
  const found = pack && asked ? masjidById(pack, asked) : null;
  const own =
    all.find((each) => each.key === key || (each.id !== null && each.id === id)) ??
    all.find((each) => found && isDirectoryMasjid(each.masjid, each.friday, found)) ??
    all.find((each) => key !== undefined && formerKeys(each).includes(key));
  const entry = own?.id && own.id !== asked ? pack && masjidById(pack, own.id) : found;
  if (own) {
    return {
      kind: own.kind,
      key: own.key,
      isToday: own.isToday,
      entry,
      name: own.name || entry?.name || '',
      own: { masjid: own.masjid, friday: own.friday },
      point: own.point ?? (entry && pointOf(entry)),
      website: own.website ?? entry?.website ?? null,
    };
  }
  if (!entry) return null;
  const { name, website } = entry;
  const isToday = masjidTodayActive(settings, now)?.id === entry.id;
  return {
    kind: 'directory',
    key: `id:${entry.id}`,
    name,
    entry,
    own: null,
    point: pointOf(entry),
    website,
    isToday,
  };
}

/** The keys that a masjid had before its site was read: its page may have been opened by one of them. */
const formerKeys = ({ masjid, name }: OwnMasjid) => [
  ...(masjid.added ? [`added:${masjid.added.at}`] : []),
  `name:${name}`,
];

const JUMUAH_LISTED_MAX = 3;

const sessionsOf = ({ jumuah }: DirectoryMasjid): JumuahSession[] =>
  jumuah
    .slice(0, JUMUAH_LISTED_MAX)
    .sort((a, b) => a - b)
    .map((prayer) => ({ khutbah: null, prayer, label: '' }));

/** A masjid of the directory, to be made the user's own. */
export const directoryChoice = (entry: DirectoryMasjid): DirectoryChoice => ({
  ...entry,
  jumuah: sessionsOf(entry),
});

/** Follows a masjid of the directory until the end of the day. Its times are read later. */
export function withDirectoryToday(settings: Settings, entry: DirectoryMasjid, now: Date): Settings {
  const { id, name, website } = entry;
  const point = pointOf(entry);
  if (!point) return settings;
  const sessions = sessionsOf(entry);
  const zone = zoneNameOf(entry.zone);
  const masjidToday: MasjidToday = {
    id,
    name,
    ...point,
    website,
    masjid: null,
    until: placeDateAt(now, settings.location.zone ?? ''),
    friday: sessions.length > 0 ? { masjid: name, sessions } : null,
    ...(zone && { zone }),
  };
  return { ...settings, masjidToday };
}

/**
 * Follows one of the saved masjids until the end of the day, where the directory has it if the user never told. The
 * same settings for one without a place.
 */
export function withSavedToday(
  settings: Settings,
  key: string,
  now: Date,
  entry: DirectoryMasjid | null = null,
): Settings {
  const saved = settings.savedMasjids.find((each) => savedMasjidKey(each) === key);
  const place = saved?.masjid.place ?? (entry && masjidListed(entry).place);
  if (!saved || !place) return settings;
  const { masjid, friday } = saved;
  const { name, lat, lng, website } = place;
  const masjidToday: MasjidToday = {
    id: masjid.place?.id || key,
    name: friday.masjid || name,
    lat,
    lng,
    website,
    masjid,
    until: placeDateAt(now, settings.location.zone ?? ''),
    friday: { masjid: friday.masjid, sessions: friday.sessions },
  };
  return { ...settings, masjidToday };
}

/** A masjid's site, as it was read. */
export type MasjidRead = { url: string; record: MasjidRecord };

/** What the site of a masjid that nobody follows tells of its times. */
export function timesOf(
  entry: DirectoryMasjid,
  { url, record }: MasjidRead,
  settings: Settings,
): MasjidTimes {
  const unread = { ...settings, masjid: masjidListed(entry), friday: fridayWith(entry.name, []) };
  return applyMasjidRecord(unread, url, record);
}

/** Puts a reading into the masjid of today, if that is still the one that was asked for. */
export function withTodayRead(settings: Settings, entry: DirectoryMasjid, read: MasjidRead): Settings {
  const { masjidToday } = settings;
  if (masjidToday?.id !== entry.id) return settings;
  const { masjid, friday } = timesOf(entry, read, settings);
  const { masjid: name, sessions } = friday;
  return {
    ...settings,
    masjidToday: {
      ...masjidToday,
      masjid,
      friday: sessions.length > 0 ? { masjid: name, sessions } : masjidToday.friday,
    },
  };
}

/** Puts a reading into the user's own masjid, if that is still the one with this key. */
export function withDefaultRead(settings: Settings, key: string, read: MasjidRead, at: Date): Settings {
  const { masjid, friday } = settings;
  if (masjidKey(masjid, friday) !== key) return settings;
  return masjid.added
    ? withReadUnderTyped(settings, read, at)
    : applyMasjidRecord(settings, read.url, read.record);
}

/**
 * Makes the masjid behind a pasted address the user's own. One that they followed before comes back as it was; `entry`
 * is the masjid's own in the directory.
 */
export function withLinkedDefault(
  settings: Settings,
  { url, record }: MasjidRead,
  now: Date,
  entry: DirectoryMasjid | null = null,
): Settings {
  const next = entry
    ? withDirectoryDefault(settings, directoryChoice(entry), now)
    : withSiteDefault(settings, url, now);
  return applyMasjidRecord({ ...next, masjidToday: null }, url, record);
}

function withSiteDefault(settings: Settings, url: string, now: Date): Settings {
  const isIts = ({ masjid }: Pick<MasjidTimes, 'masjid'>) =>
    sameSite(masjid.source?.url, url) || (!masjid.added && sameSite(masjidSite(masjid), url));
  if (isIts(settings)) return settings;
  const saved = settings.savedMasjids.find(isIts);
  if (saved) return withDefaultFromSaved(settings, savedMasjidKey(saved), now);
  const { chimeMinutes } = settings.masjid;
  return {
    ...withSavedDefault(settings, now),
    friday: fridayWith('', []),
    masjid: { ...noMasjid(), chimeMinutes },
  };
}
