import type { Settings } from '@/core/document/document';
import { zoneNameOf } from '@/core/prayer/civil-date';
import type { GeoPoint } from '@/core/prayer/geo';
import { type CityList, zonesWithin } from './cities';
import { isSamePlace } from './naming';
import { keepsClockOf, listedZoneAt, NEAR_ZONE_KM, placeZonesFrom } from './travel';

/** The time zones at a point: its own or "", those nearby, and of all of them one for each clock. */
type ListedZones = { own: string; near: readonly string[]; zones: string[] };

export function lookPlaceZones(cities: CityList, { lat, lng }: GeoPoint, now: Date): ListedZones {
  const own = listedZoneAt(cities, lat, lng);
  const near = zonesWithin(cities, lat, lng, NEAR_ZONE_KM);
  return { own, near, zones: placeZonesFrom(own, near, now) };
}

/**
 * The time zone of a place that doesn't follow the phone: the phone's if both clocks agree, else the listed one, or "".
 */
export function placeZoneToFill(phoneZone: string, { own, zones }: ListedZones, now: Date): string {
  return phoneZone && keepsClockOf(phoneZone, zones, now) ? phoneZone : own;
}

/** Gives the place its zone, unless it has one or is another place by now. */
export function withPlaceZoneFilled(settings: Settings, place: GeoPoint, name: string): Settings {
  const { setupComplete, location } = settings;
  const zone = zoneNameOf(name);
  if (!setupComplete || !zone || location.zone || !isSamePlace(location, place)) return settings;
  return { ...settings, location: { ...location, zone } };
}

/** Gives the user's masjid its time zone, if it isn't known. */
export function withMasjidZoneFilled(settings: Settings, place: GeoPoint, name: string): Settings {
  const { masjid } = settings;
  const zone = zoneNameOf(name);
  if (!zone || masjid.zone || !masjid.place || !isSamePlace(masjid.place, place)) return settings;
  return { ...settings, masjid: { ...masjid, zone } };
}
