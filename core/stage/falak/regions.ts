import * as v from 'valibot';
import { listOf, optional } from '@/core/document/fields';
import { isRecord } from '@/core/json';
import type { FARD, FardPrayer } from '@/core/prayer/terms';
import { PACK_SERVER } from '@/core/text/addresses';
import { type FalakPoint, falakCityPoint } from './camera';
import { DIVE_FOLDER } from './render';

// The parts of the world that the falak can dive into. Their list comes from the pack server; whatever in it can't be
// used is left out alone.

export const FALAK_REGIONS_URL = `${PACK_SERVER}/falak/v1/regions.json`;

const number = v.pipe(v.number(), v.finite());
const vector = v.strictTuple([number, number, number]);

const hold = v.object({
  camera: v.object({
    p: vector,
    f: vector,
    r: vector,
    u: vector,
    e1: vector,
    e2: vector,
    fpx: number,
    sx: number,
    sy: number,
    ring: number,
  }),
  /** The hour of the region's middle in the picture, as a dial angle. */
  sunHourAngle: number,
  city: v.object({ x: number, y: number }),
});

const set = v.object({
  // A folder below the pictures' own: it can't lead out of there.
  dive: v.pipe(v.string(), v.regex(/^[a-z0-9/-]+$/)),
  holds: v.fallback(
    v.object({
      fajr: optional(hold),
      dhuhr: optional(hold),
      asr: optional(hold),
      maghrib: optional(hold),
      isha: optional(hold),
    } satisfies Record<FardPrayer, unknown>),
    {},
  ),
});

type FalakRegionSet = v.InferOutput<typeof set>;

const sets = v.pipe(
  v.custom<Record<string, unknown>>(isRecord),
  v.transform((all) =>
    Object.fromEntries(
      Object.entries(all).flatMap(([name, value]): [string, FalakRegionSet][] => {
        const read = v.safeParse(set, value);
        return read.success ? [[name, read.output]] : [];
      }),
    ),
  ),
  v.check((all) => Object.keys(all).length > 0),
);

const region = v.pipe(
  v.object({
    id: v.pipe(v.string(), v.regex(/^[a-z0-9-]+$/)),
    name: optional(v.string()),
    lat: number,
    lng: number,
    /** Half the side of a square, in degrees. */
    radius: v.pipe(number, v.gtValue(0)),
    sets,
  }),
  v.transform(({ name, ...rest }) => ({ ...rest, name: name ?? rest.id })),
);

const regions = v.object({
  version: v.fallback(number, 1),
  regions: v.pipe(v.array(v.unknown()), listOf(region), v.minLength(1)),
});

export type FalakRegion = v.InferOutput<typeof region>;
export type FalakRegions = v.InferOutput<typeof regions>;

/** Null if nothing in the list can be used. */
export function parseFalakRegions(value: unknown): FalakRegions | null {
  const read = v.safeParse(regions, value);
  return read.success ? read.output : null;
}

const BUILTIN_SET: FalakRegionSet = { dive: DIVE_FOLDER, holds: {} };

/** The regions until the server's list has come for the first time. */
export const FALAK_BUILTIN_REGIONS: FalakRegions = {
  version: 1,
  regions: [
    {
      id: 'zadovizuvi',
      name: 'Chicago area',
      lat: 41.63,
      lng: -88.2,
      radius: 6,
      sets: { '1': BUILTIN_SET, 'm1/phone': BUILTIN_SET, 'm1/tablet': BUILTIN_SET },
    },
  ],
};

/** Degrees of longitude from the region's middle to a place, the shorter way round: east is positive. */
const eastOf = (region: Pick<FalakRegion, 'lng'>, lng: number) =>
  ((((lng - region.lng + 540) % 360) + 360) % 360) - 180;

export const falakRegionCovers = (
  region: Pick<FalakRegion, 'lat' | 'lng' | 'radius'>,
  lat: number,
  lng: number,
): boolean => Math.abs(lat - region.lat) <= region.radius && Math.abs(eastOf(region, lng)) <= region.radius;

/** The nearest region around a place that has this set of pictures. */
export function falakRegionFor(
  { regions }: FalakRegions,
  set: string,
  lat: number,
  lng: number,
): FalakRegion | null {
  const away = (region: FalakRegion) => {
    const narrowing = Math.cos((((lat + region.lat) / 2) * Math.PI) / 180);
    return Math.hypot(lat - region.lat, eastOf(region, lng) * narrowing);
  };
  const around = regions.filter((region) => region.sets[set] && falakRegionCovers(region, lat, lng));
  return around.reduce<FalakRegion | null>(
    (best, region) => (best && away(best) <= away(region) ? best : region),
    null,
  );
}

/** Where a place stands in the picture that a dive ends on, in the reference frame of its camera. */
export function falakRegionCity(
  region: FalakRegion,
  set: string,
  prayer: (typeof FARD)[number],
  lat: number,
  lng: number,
): FalakPoint | null {
  const hold = region.sets[set]?.holds[prayer];
  return hold ? falakCityPoint(hold.camera, hold.sunHourAngle + eastOf(region, lng), lat) : null;
}
