import type { Settings } from '@/core/document/document';
import type { MasjidState } from '@/core/document/masjid';
import { pointOf } from '@/core/masjid/directory';
import { asStored } from '@/core/masjid/in-force';
import { reckoningOf } from '@/core/masjid/reckoning';
import { civilDateAt } from '@/core/prayer/civil-date';
import { distanceKm, type GeoPoint } from '@/core/prayer/geo';
import { minutesLabel } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { EID_PAGE_DAYS, eidAhead, venueName } from './eid';
import { hijriOn } from './ramadan';
import { eidOn, eidSessionsOn } from './season';

// Finds where the user's masjids pray the next Eid.

/** Two prayers closer than this are held together. */
const SAME_VENUE_KM = 0.1;

export type EidNearRow = { key: string; title: string; detail: string; km: number };
type EidMasjid = { key: string; name: string; masjid: MasjidState; point: GeoPoint | null };

type Venue = {
  key: string;
  title: string;
  address: string;
  point: GeoPoint;
  outdoor: boolean | null;
  organisers: Set<string>;
  times: Set<number>;
};

/**
 * Whether to show where Eid is prayed nearby: from the last ten days of Ramadan to its Eid, and in the first ten of
 * Dhu al-Hijjah.
 */
export function eidNearShows(now: Date, settings: Settings): boolean {
  const { month, day } = hijriOn(civilDateAt(now), reckoningOf(settings));
  const near = (month === 9 && day >= 20) || (month === 10 && day === 1) || (month === 12 && day <= 10);
  return near || eidOn(now, settings) !== null;
}

/** Where the user's masjids pray the next Eid, nearest first. Masjids that pray together share a row. */
export function eidNearYou(
  masjids: readonly EidMasjid[],
  here: GeoPoint,
  now: Date,
  settings: Settings,
  i18n: I18n,
): EidNearRow[] {
  const venues: Venue[] = [];
  for (const organiser of masjids) {
    for (const { prayer, held } of eidPrayersOf(organiser, now, settings)) {
      let venue = venues.find((other) => samePlace(other, held));
      if (!venue) {
        venue = { key: organiser.key, ...held, organisers: new Set(), times: new Set() };
        venues.push(venue);
      }
      venue.organisers.add(organiser.name);
      venue.times.add(prayer);
    }
  }
  return venues
    .map((venue) => ({
      key: venue.key,
      title: venue.title,
      detail: detailOf(venue, i18n),
      km: distanceKm(here, venue.point),
    }))
    .sort((a, b) => a.km - b.km);
}

function eidPrayersOf({ name, masjid, point }: EidMasjid, now: Date, settings: Settings) {
  const own = { ...asStored(settings), masjid };
  const ahead = eidAhead(now, own, EID_PAGE_DAYS);
  if (!ahead) return [];
  return eidSessionsOn(ahead.eid, own, ahead.probe).sessions.flatMap(({ prayer, venue }) => {
    const at = venue ? pointOf(venue) : point;
    const title = venue ? venueName(venue) : name;
    const held = { title, address: venue?.address ?? '', outdoor: venue?.outdoor ?? null };
    return at ? [{ prayer, held: { ...held, point: at } }] : [];
  });
}

type VenuePlace = Pick<Venue, 'title' | 'address' | 'point'>;

/** Whether two prayers are held in one place. A name alone doesn't tell: many masjids share theirs. */
const samePlace = (one: VenuePlace, other: VenuePlace) =>
  distanceKm(one.point, other.point) < SAME_VENUE_KM ||
  (one.address !== '' && normalized(one) === normalized(other));

const normalized = ({ title, address }: VenuePlace) => `${title}\n${address}`.toLowerCase();

function detailOf({ title, organisers, times, outdoor }: Venue, i18n: I18n): string {
  const [name, ...others] = organisers;
  const organiser =
    others.length > 0 ? i18n.t('eid.near.more', { name, n: i18n.number(others.length) }) : name;
  const clocks = [...times].sort((a, b) => a - b).map((minute) => minutesLabel(i18n, minute));
  const roof = outdoor === null ? '' : i18n.t(outdoor ? 'eid.outdoors' : 'eid.indoors');
  return [organiser === title ? '' : organiser, ...clocks, roof].filter(Boolean).join(' · ');
}
