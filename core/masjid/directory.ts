import * as v from 'valibot';
import { dateTimeText } from '@/core/document/fields';
import { isRecord } from '@/core/json';
import { zoneNameOf } from '@/core/prayer/civil-date';
import { distanceKm, type GeoPoint } from '@/core/prayer/geo';
import { PACK_SERVER } from '@/core/text/addresses';
import { fold, foldAll } from '@/core/text/fold';
import { truncateName } from '@/core/text/truncate';
import { normalizeMasjidUrl, sameSite } from './web-address';

// The directory is one long list of masjids, fetched whole, so that a search doesn't tell anybody where the user is.

export const MASJID_PACK_URL = `${PACK_SERVER}/masjids/v1/index.json`;

export const TRADITIONS = ['sunni', 'shia', 'ahmadiyya', 'ismaili', 'bohra'] as const;
type Tradition = (typeof TRADITIONS)[number];

export type DirectoryMasjid = {
  id: string;
  name: string;
  /** Both null if the position isn't known. */
  lat: number | null;
  lng: number | null;
  city: string;
  region: string;
  country: string;
  website: string | null;
  /** One letter a facility. */
  facilities: string;
  /** Minutes on the masjid's clock. */
  jumuah: readonly number[];
  /** Its website has a timetable that the masjid service can read. */
  timetable: boolean;
  tradition: Tradition | null;
  place: 'musalla' | null;
  /** "" if it isn't known. */
  zone: string;
};

export type MasjidPack = {
  /** When it was made; "" if it doesn't say. */
  generatedAt: string;
  /** Where it comes from, as it has to be credited. */
  licences: readonly string[];
  masjids: readonly DirectoryMasjid[];
  /** Name, city and region of each masjid, as the search compares them. */
  folded: readonly string[];
  /**
   * The list as it came, which nobody reads. It shares its texts with `masjids`: thrown away without them, it leaves so
   * many small gaps in the memory that the phone's script engine later searches them for seconds whenever it needs room.
   */
  rows: readonly unknown[];
};

/** A masjid of the directory, with its distance: infinite where that isn't known. */
export type DirectoryHit = { masjid: DirectoryMasjid; km: number };

/** Null if it isn't a directory. Rows that can't be read are left out. */
export function parseMasjidPack(json: unknown): MasjidPack | null {
  if (!isRecord(json) || json.version !== 1 || !Array.isArray(json.masjids)) return null;
  const masjids: DirectoryMasjid[] = [];
  for (const row of json.masjids) {
    if (isRow(row)) masjids.push(readRow(row));
  }
  const folded = foldAll(masjids.map(({ name, city, region }) => `${name} ${city} ${region}`));
  const licences = Array.isArray(json.licences) ? json.licences.map(textOf).filter(Boolean) : [];
  const generatedAt = v.is(dateTimeText, json.generatedAt) ? json.generatedAt : '';
  return { generatedAt, licences, masjids, folded, rows: json.masjids };
}

const ROWS_AT_ONCE = 2000;

/**
 * As `parseMasjidPack`, but calls `rest` between parts of the list: a slow phone takes a second for all of it. A list
 * without masjids is no directory either: it would replace a good one.
 */
export async function parseMasjidPackInParts(
  json: unknown,
  rest: () => Promise<void>,
): Promise<MasjidPack | null> {
  if (!isRecord(json) || !Array.isArray(json.masjids)) return null;
  const { masjids: rows } = json;
  const parse = (from: number, to: number) => parseMasjidPack({ ...json, masjids: rows.slice(from, to) });
  const pack = parse(0, 0);
  if (!pack) return null;
  const parts: MasjidPack[] = [];
  for (let at = 0; at < rows.length; at += ROWS_AT_ONCE) {
    await rest();
    parts.push(parse(at, at + ROWS_AT_ONCE) ?? pack);
  }
  const masjids = parts.flatMap((part) => part.masjids);
  const folded = parts.flatMap((part) => part.folded);
  return masjids.length > 0 ? { ...pack, masjids, folded, rows } : null;
}

const isRow = (row: unknown): row is [id: string, name: string, ...unknown[]] =>
  Array.isArray(row) && row.length >= 11 && typeof row[0] === 'string' && typeof row[1] === 'string';

/** Rows are lists, to keep the file small. There are thousands of them, so this has to be fast. */
function readRow(row: [id: string, name: string, ...unknown[]]): DirectoryMasjid {
  const located = Number.isFinite(row[2]) && Number.isFinite(row[3]);
  return {
    id: row[0],
    name: nameOf(row[1]),
    lat: located ? (row[2] as number) : null,
    lng: located ? (row[3] as number) : null,
    city: nameOf(row[4]),
    region: nameOf(row[5]),
    country: nameOf(row[6]),
    website: normalizeMasjidUrl(textOf(row[7])),
    facilities: textOf(row[8]),
    jumuah: minutesOf(row[9]),
    timetable: row[10] === 1,
    tradition: TRADITIONS.find((each) => each === row[12]) ?? null,
    place: row[13] === 'musalla' ? row[13] : null,
    zone: zoneNameOf(row[14]),
  };
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

/** Longer than the names of real masjids and cities. */
const NAME_MAX = 100;
const nameOf = (value: unknown) => {
  const name = textOf(value);
  return name.length > NAME_MAX ? truncateName(name, NAME_MAX) : name;
};
const minutesOf = (value: unknown): readonly number[] => {
  if (!Array.isArray(value)) return [];
  return value.every(isMinute) ? value : value.filter(isMinute);
};
const isMinute = (value: unknown) => typeof value === 'number' && value >= 0 && value < 24 * 60;

export const masjidById = ({ masjids }: MasjidPack, id: string): DirectoryMasjid | null =>
  masjids.find((masjid) => masjid.id === id) ?? null;

/** The masjid behind a web address; null also where several share one. */
export function masjidOfSite({ masjids }: MasjidPack, site: string): DirectoryMasjid | null {
  const [found, ...others] = masjids.filter(({ website }) => sameSite(website, site));
  return found && others.length === 0 ? found : null;
}

export const pointOf = ({ lat, lng }: Pick<DirectoryMasjid, 'lat' | 'lng'>): GeoPoint | null =>
  lat === null || lng === null ? null : { lat, lng };

type ListOptions = {
  limit: number;
  keep?: (masjid: DirectoryMasjid) => boolean;
  /** Those of this tradition come before all others. */
  first?: Tradition | null;
};

export function nearestMasjids(
  { masjids }: MasjidPack,
  from: GeoPoint,
  { maxKm, ...wish }: ListOptions & { maxKm: number },
): DirectoryHit[] {
  const list = shortList(wish, from, maxKm);
  for (const masjid of masjids) list.add(masjid);
  return list.hits;
}

/** Masjids whose name, city and region hold every typed word: the nearest first, or by name without a place. */
export function searchMasjids(
  { masjids, folded }: MasjidPack,
  query: string,
  from: GeoPoint | null,
  wish: ListOptions,
): DirectoryHit[] {
  const words = fold(query).split(' ').filter(Boolean);
  const list = shortList(wish, from, Number.POSITIVE_INFINITY, (a, b) => byName.compare(a.name, b.name));
  if (words.length === 0) return [];
  for (let at = 0; at < masjids.length; at += 1) {
    const text = folded[at];
    if (words.every((word) => text.includes(word))) list.add(masjids[at]);
  }
  return list.hits;
}

const DUPLICATE_KM = 0.3;

/** Masjids so close to a point that they may be the same one. */
export const duplicateMasjids = (pack: MasjidPack, point: GeoPoint) =>
  nearestMasjids(pack, point, { limit: 3, maxKm: DUPLICATE_KM });

const byName = new Intl.Collator();
const KM_PER_DEGREE = 111;

type Order = (a: DirectoryMasjid, b: DirectoryMasjid) => number;

/**
 * Collects the first `limit` of thousands of masjids. Most lie too far north or south to be measured at all, which
 * makes it fast. Those without a position come last, and only if there is no `maxKm`.
 */
function shortList(
  { limit, keep, first }: ListOptions,
  from: GeoPoint | null,
  maxKm: number,
  equals: Order = () => 0,
) {
  const hits: DirectoryHit[] = [];
  const isLater = (masjid: DirectoryMasjid) => Boolean(first) && masjid.tradition !== first;
  const order = (a: DirectoryHit, b: DirectoryHit) => {
    const before = Number(isLater(a.masjid)) - Number(isLater(b.masjid));
    return before || (a.km === b.km ? equals(a.masjid, b.masjid) : a.km - b.km);
  };
  /** Null if it is too far away for the list as it is by now. */
  const measure = (masjid: DirectoryMasjid) => {
    const point = from && pointOf(masjid);
    if (!point) return Number.POSITIVE_INFINITY;
    const last = hits.length === limit ? hits[limit - 1] : null;
    const reach = last && isLater(last.masjid) === isLater(masjid) ? last.km : maxKm;
    return Math.abs(point.lat - from.lat) * KM_PER_DEGREE > reach ? null : distanceKm(from, point);
  };
  const add = (masjid: DirectoryMasjid) => {
    const km = measure(masjid);
    if (km === null || km > maxKm) return;
    const hit = { masjid, km };
    if (hits.length === limit && order(hit, hits[limit - 1]) >= 0) return;
    if (keep && !keep(masjid)) return; // the slowest question, so only the few that are near enough get it
    const at = hits.findIndex((other) => order(hit, other) < 0);
    hits.splice(at < 0 ? hits.length : at, 0, hit);
    if (hits.length > limit) hits.pop();
  };
  return { hits, add };
}

export const cityLine = ({ city, region }: DirectoryMasjid) => [city, region].filter(Boolean).join(', ');
