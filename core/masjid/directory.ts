import * as v from 'valibot';
import { dateTimeText } from '@/core/document/fields';
import { isRecord } from '@/core/json';
import { zoneNameOf } from '@/core/prayer/civil-date';
import { distanceKm, type GeoPoint } from '@/core/prayer/geo';
import { PACK_SERVER } from '@/core/text/addresses';
import { fold, foldAll } from '@/core/text/fold';
import { truncateName } from '@/core/text/truncate';
import { normalizeMasjidUrl, siteKey } from './web-address';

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

/** Where the directory's rows have each field: they don't name them, to keep the file small. */
const FIELD = {
  id: 0,
  name: 1,
  lat: 2,
  lng: 3,
  city: 4,
  region: 5,
  country: 6,
  website: 7,
  facilities: 8,
  jumuah: 9,
  timetable: 10,
  tradition: 12,
  place: 13,
  zone: 14,
} as const;

type Row = readonly [id: string, name: string, ...others: unknown[]];

export type MasjidPack = {
  /** When it was made; "" if it doesn't say. */
  generatedAt: string;
  /** Where it comes from, as it has to be credited. */
  licences: readonly string[];
  /**
   * `readMasjid` reads one when it is asked for. Reading them all at once and dropping the rows leaves so many small gaps
   * in the memory that the phone's script engine later searches them for seconds whenever it needs room.
   */
  rows: readonly Row[];
};

/** A masjid of the directory, with its distance: infinite where that isn't known. */
export type DirectoryHit = { masjid: DirectoryMasjid; km: number };

/**
 * Null if it isn't a directory, or one without masjids: it would replace a good one. Rows that can't be read are left
 * out.
 */
export function parseMasjidPack(json: unknown): MasjidPack | null {
  if (!isRecord(json) || json.version !== 1 || !Array.isArray(json.masjids)) return null;
  const rows = json.masjids.filter(isRow);
  const licences = Array.isArray(json.licences) ? json.licences.map(textOf).filter(Boolean) : [];
  const generatedAt = v.is(dateTimeText, json.generatedAt) ? json.generatedAt : '';
  return rows.length > 0 ? { generatedAt, licences, rows } : null;
}

const isRow = (row: unknown): row is Row =>
  Array.isArray(row) &&
  row.length > FIELD.timetable &&
  typeof row[FIELD.id] === 'string' &&
  typeof row[FIELD.name] === 'string';

export function readMasjid(row: Row): DirectoryMasjid {
  const point = pointOfRow(row);
  return {
    id: row[FIELD.id],
    name: nameOf(row[FIELD.name]),
    lat: point?.lat ?? null,
    lng: point?.lng ?? null,
    city: nameOf(row[FIELD.city]),
    region: nameOf(row[FIELD.region]),
    country: nameOf(row[FIELD.country]),
    website: websiteOf(row),
    facilities: facilitiesOfRow(row),
    jumuah: minutesOf(row[FIELD.jumuah]),
    timetable: row[FIELD.timetable] === 1,
    tradition: TRADITIONS.find((each) => each === row[FIELD.tradition]) ?? null,
    place: row[FIELD.place] === 'musalla' ? 'musalla' : null,
    zone: zoneNameOf(row[FIELD.zone]),
  };
}

const pointOfRow = (row: Row): GeoPoint | null =>
  Number.isFinite(row[FIELD.lat]) && Number.isFinite(row[FIELD.lng])
    ? { lat: row[FIELD.lat] as number, lng: row[FIELD.lng] as number }
    : null;

/** Their letters, without reading the rest of the masjid. */
export const facilitiesOfRow = (row: Row) => textOf(row[FIELD.facilities]);

const websiteOf = (row: Row) => normalizeMasjidUrl(textOf(row[FIELD.website]));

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

export function masjidById({ rows }: MasjidPack, id: string): DirectoryMasjid | null {
  const row = rows.find((each) => each[FIELD.id] === id);
  return row ? readMasjid(row) : null;
}

/** The masjid behind a web address; null also where several share one. */
export function masjidOfSite({ rows }: MasjidPack, site: string): DirectoryMasjid | null {
  const key = siteKey(site);
  const [found, ...others] = rows.filter((row) => siteKey(websiteOf(row) ?? '') === key);
  return found && others.length === 0 ? readMasjid(found) : null;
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
  { rows }: MasjidPack,
  from: GeoPoint,
  { maxKm, ...wish }: ListOptions & { maxKm: number },
): DirectoryHit[] {
  const list = shortList(wish, from, maxKm);
  for (const row of rows) list.add(row);
  return list.read();
}

/** Name, city and region of each masjid, as the search compares them. */
const folded = new WeakMap<MasjidPack, readonly string[]>();
const foldRows = (rows: readonly Row[]) =>
  foldAll(
    rows.map((row) => `${nameOf(row[FIELD.name])} ${nameOf(row[FIELD.city])} ${nameOf(row[FIELD.region])}`),
  );

const ROWS_AT_ONCE = 2000;

/** Saves the first search a wait. Calls `rest` between parts of the list: a slow phone takes a second for all of it. */
export async function prepareMasjidSearch(pack: MasjidPack, rest: () => Promise<void>) {
  const parts: string[][] = [];
  for (let at = 0; at < pack.rows.length; at += ROWS_AT_ONCE) {
    await rest();
    parts.push(foldRows(pack.rows.slice(at, at + ROWS_AT_ONCE)));
  }
  folded.set(pack, parts.flat());
}

/** Masjids whose name, city and region hold every typed word: the nearest first, or by name without a place. */
export function searchMasjids(
  pack: MasjidPack,
  query: string,
  from: GeoPoint | null,
  wish: ListOptions,
): DirectoryHit[] {
  const { rows } = pack;
  const words = fold(query).split(' ').filter(Boolean);
  const list = shortList(wish, from, Number.POSITIVE_INFINITY, (a, b) =>
    byName.compare(a[FIELD.name], b[FIELD.name]),
  );
  if (words.length === 0) return [];
  const texts = folded.get(pack) ?? foldRows(rows);
  folded.set(pack, texts);
  for (let at = 0; at < rows.length; at += 1) {
    const text = texts[at];
    if (words.every((word) => text.includes(word))) list.add(rows[at]);
  }
  return list.read();
}

const DUPLICATE_KM = 0.3;

/** Masjids so close to a point that they may be the same one. */
export const duplicateMasjids = (pack: MasjidPack, point: GeoPoint) =>
  nearestMasjids(pack, point, { limit: 3, maxKm: DUPLICATE_KM });

const byName = new Intl.Collator();
const KM_PER_DEGREE = 111;

type Order = (a: Row, b: Row) => number;
type Hit = { row: Row; km: number };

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
  const hits: Hit[] = [];
  const isLater = (row: Row) => Boolean(first) && row[FIELD.tradition] !== first;
  const order = (a: Hit, b: Hit) => {
    const before = Number(isLater(a.row)) - Number(isLater(b.row));
    return before || (a.km === b.km ? equals(a.row, b.row) : a.km - b.km);
  };
  /** Null if it is too far away for the list as it is by now. */
  const measure = (row: Row) => {
    const point = from && pointOfRow(row);
    if (!point) return Number.POSITIVE_INFINITY;
    const last = hits.length === limit ? hits[limit - 1] : null;
    const reach = last && isLater(last.row) === isLater(row) ? last.km : maxKm;
    return Math.abs(point.lat - from.lat) * KM_PER_DEGREE > reach ? null : distanceKm(from, point);
  };
  const add = (row: Row) => {
    const km = measure(row);
    if (km === null || km > maxKm) return;
    const hit = { row, km };
    if (hits.length === limit && order(hit, hits[limit - 1]) >= 0) return;
    if (keep && !keep(readMasjid(row))) return; // the slowest question, so only the few that are near enough get it
    const at = hits.findIndex((other) => order(hit, other) < 0);
    hits.splice(at < 0 ? hits.length : at, 0, hit);
    if (hits.length > limit) hits.pop();
  };
  const read = (): DirectoryHit[] => hits.map(({ row, km }) => ({ masjid: readMasjid(row), km }));
  return { add, read };
}

export const cityLine = ({ city, region }: DirectoryMasjid) => [city, region].filter(Boolean).join(', ');
