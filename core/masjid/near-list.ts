import type { GeoPoint } from '@/core/prayer/geo';
import {
  type DirectoryHit,
  type DirectoryMasjid,
  facilitiesOfRow,
  type MasjidPack,
  nearestMasjids,
  searchMasjids,
} from './directory';
import { type Facility, facilitiesOf } from './facilities';

// Lists the masjids around the user, with filters.

export const NEAR_LIST_KM = 100;
const NEAR_ROWS = 8;
const NEAR_LIST_LIMIT = 30;

/** What each filter asks for; one of its facilities is enough. */
const MASJID_FILTERS = {
  sisters: ['sisters'],
  wheelchair: ['wheelchair', 'elevator', 'accessibleWashroom'],
} satisfies Record<string, Facility[]>;
export type MasjidFilter = keyof typeof MASJID_FILTERS;

/** The filters that match any masjid of the directory. */
export const masjidFiltersOffered = ({ rows }: MasjidPack): MasjidFilter[] =>
  (Object.keys(MASJID_FILTERS) as MasjidFilter[]).filter((filter) =>
    rows.some((row) => matches(facilitiesOfRow(row), filter)),
  );

/**
 * Whether a masjid has what the filter asks for. The directory doesn't tell what a masjid lacks, so one without data
 * doesn't match.
 */
const matches = (letters: string, filter: MasjidFilter) =>
  facilitiesOf(letters).some((facility) =>
    (MASJID_FILTERS[filter] as readonly Facility[]).includes(facility),
  );

type Options = {
  query: string;
  /** Where the distances are measured from. */
  origin: GeoPoint | null;
  on: readonly MasjidFilter[];
  skip: (masjid: DirectoryMasjid) => boolean;
  /** The user's prayer times are calculated as Shia masjids do. */
  shiaMethod: boolean;
};

/** The masjids nearby, or those that match the query. Shia masjids show only to users who pray by their times. */
export function nearMasjidList(
  pack: MasjidPack,
  { query, origin, on, skip, shiaMethod }: Options,
): DirectoryHit[] {
  const keep = (masjid: DirectoryMasjid) =>
    (shiaMethod || masjid.tradition !== 'shia') &&
    on.every((filter) => matches(masjid.facilities, filter)) &&
    !skip(masjid);
  const wish = { keep, first: shiaMethod ? ('shia' as const) : null };
  if (query.trim()) return searchMasjids(pack, query, origin, { ...wish, limit: NEAR_LIST_LIMIT });
  return origin ? nearestMasjids(pack, origin, { ...wish, limit: NEAR_ROWS, maxKm: NEAR_LIST_KM }) : [];
}
