import type { Settings } from '@/core/document/document';
import type { GeoPoint } from '@/core/prayer/geo';
import { distanceKm } from '@/core/prayer/geo';
import type { I18n } from '@/core/text/i18n';
import { type MasjidPack, nearestMasjids } from './directory';

// Distances to masjids, in kilometres or miles.

const MILES_PER_KM = 0.621371;
/** How far to look for the masjid whose country counts for a place. */
const PLACE_COUNTRY_FAR_KM = 500;

/** The last answer of `usesMiles`: lists ask every minute and at each typed letter. */
let known: { pack: MasjidPack; place: GeoPoint; miles: boolean } | undefined;

/** Whether distances around a place are shown in miles. */
export function usesMiles(pack: MasjidPack | null, place: GeoPoint): boolean {
  if (!pack) return false;
  if (known?.pack !== pack || known.place !== place) {
    const [near] = nearestMasjids(pack, place, { limit: 1, maxKm: PLACE_COUNTRY_FAR_KM });
    known = { pack, place, miles: near?.masjid.country === 'US' };
  }
  return known.miles;
}

export function distanceText({ t, number }: I18n, km: number, miles: boolean): string {
  if (!Number.isFinite(km)) return t('masjid.noPoint');
  const distance = miles ? km * MILES_PER_KM : km;
  const rounded = distance < 10 ? Math.round(distance * 10) / 10 : Math.round(distance);
  return miles
    ? t('masjid.distanceMi', { mi: number(rounded) })
    : t('masjid.distance', { km: number(rounded) });
}

/** Where distances are measured from: the phone itself, or the user's place. */
export type MeasureOrigin = { point: GeoPoint | null; from: 'phone' | 'home' | null; label: string };

export const originOf = (fix: GeoPoint | null, { setupComplete, location }: Settings): MeasureOrigin => {
  if (fix) return { point: fix, from: 'phone', label: '' };
  if (!setupComplete) return { point: null, from: null, label: '' };
  return { point: { lat: location.lat, lng: location.lng }, from: 'home', label: location.label };
};

/** Texts of distances from the origin. Empty if one isn't known. */
export function distancesFrom(
  { point }: Pick<MeasureOrigin, 'point'>,
  { location }: Settings,
  pack: MasjidPack | null,
  i18n: I18n,
) {
  const miles = usesMiles(pack, location);
  const text = (km: number) => distanceText(i18n, km, miles);
  return { text, to: (place: GeoPoint | null) => (point && place ? text(distanceKm(point, place)) : '') };
}
