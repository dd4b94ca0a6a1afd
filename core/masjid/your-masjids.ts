import type { Settings } from '@/core/document/document';
import { hasMasjid, type MasjidState } from '@/core/document/masjid';
import type { FridaySettings } from '@/core/document/masjid-times';
import type { GeoPoint } from '@/core/prayer/geo';
import { effectiveMasjid, masjidKey, savedMasjidKey } from './in-force';
import { normalizeMasjidUrl } from './web-address';

export type MasjidTimes = { masjid: MasjidState; friday: FridaySettings };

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
  const isTodays = (own: OwnMasjid) => today !== null && (own.key === today.id || own.id === today.id);
  // What is read or chosen for a saved masjid while it is today's isn't in its saved copy.
  const current = today?.masjid && { masjid: today.masjid, friday: inForce.friday };
  const ownKey = hasMasjid(settings) ? masjidKey(masjid, friday) : null;
  const known: OwnMasjid[] = [
    ...(ownKey ? [ownOf('default', ownKey, { masjid, friday }, !today && inForce.away === null)] : []),
    // A masjid that was typed anew still has its old copy, until the new one is saved over it.
    ...savedMasjids
      .filter((saved) => savedMasjidKey(saved) !== ownKey)
      .sort((a, b) => b.savedAt.localeCompare(a.savedAt))
      .map((saved) => ownOf('saved', savedMasjidKey(saved), saved, false)),
  ].map((own) => (isTodays(own) ? { ...own, ...(own.kind === 'saved' && current), isToday: true } : own));
  if (!today || known.some(isTodays)) return known;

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
