import type { GeoPoint } from '@/core/prayer/geo';
import type { I18n } from '@/core/text/i18n';
import { type MasjidPack, nearestMasjids } from './directory';

const MILES_PER_KM = 0.621371;
/** The nearest masjid this far around tells in which country someone is. */
const PLACE_COUNTRY_FAR_KM = 500;

/** Whether distances around a place are told in miles. */
export function usesMiles(pack: MasjidPack | null, place: GeoPoint): boolean {
  const [near] = pack ? nearestMasjids(pack, place, { limit: 1, maxKm: PLACE_COUNTRY_FAR_KM }) : [];
  return near?.masjid.country === 'US';
}

export function distanceText({ t, number }: I18n, km: number, miles: boolean): string {
  if (!Number.isFinite(km)) return t('masjid.noPoint');
  const distance = miles ? km * MILES_PER_KM : km;
  const rounded = distance < 10 ? Math.round(distance * 10) / 10 : Math.round(distance);
  return miles
    ? t('masjid.distanceMi', { mi: number(rounded) })
    : t('masjid.distance', { km: number(rounded) });
}
