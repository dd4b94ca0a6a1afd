import type { Location, Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import { masjidTodayAfterMove } from '@/core/masjid/in-force';
import { distanceKm, type GeoPoint } from '@/core/prayer/geo';
import type { Method } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { type CityList, cityLabel, methodForCountry, nearestCity } from './cities';

// What a point on the map is called, and what changes in the settings when the phone has travelled there.

/** A phone that is no farther than this from its place has not moved. */
export const FOLLOW_KM = 20;
/** Up to this distance a city gives a point its name and country. */
const NAMED_KM = 25;
/** Up to this distance a point is called "near" a city. */
const NEAR_KM = 100;
const OLD_COUNTRY_KM = 50;
/** An unnamed point belongs to the country of the nearest city within this. */
const COUNTRY_KM = 300;

/** `country` is null if no listed city gave the name. */
export type PlaceName = { label: string; country: string | null };

/** Returns the names at a point, or null. */
export type Geocoder = (
  point: GeoPoint,
) => Promise<{ city: string; subregion: string; region: string } | null>;

/** What a move changes; the method only where another country begins. */
export type Move = { location: Location; method: Method | null };

export async function nameForFix(
  cities: CityList,
  point: GeoPoint,
  i18n: I18n,
  namesAt: Geocoder,
): Promise<PlaceName> {
  const named = nameFromCity(cities, point);
  if (named) return named;
  const names = await namesAt(point).catch(() => null);
  const place = names && (names.city || names.subregion || names.region);
  return { label: place ? i18n.t('location.near', { place }) : unnamedPlace(i18n), country: null };
}

/** As `nameForFix`, from the list of cities alone: at once, and without the network. */
export function nameOnPhone(cities: CityList, point: GeoPoint, i18n: I18n): PlaceName {
  const near = nearestCity(cities, point.lat, point.lng, NEAR_KM);
  const label = near ? i18n.t('location.near', { place: cityLabel(near) }) : unnamedPlace(i18n);
  return nameFromCity(cities, point) ?? { label, country: null };
}

export const countryAround = (cities: CityList, { lat, lng }: GeoPoint): string | null =>
  nearestCity(cities, lat, lng, COUNTRY_KM)?.country ?? null;

/** What changes when the phone has travelled to a point. `zone` is its time zone there, or "". */
export function movedTo(
  cities: CityList,
  settings: Settings,
  point: GeoPoint,
  name: PlaceName,
  zone: string,
): Move {
  const { label, lat, lng } = settings.location;
  const before = nearestCity(cities, lat, lng, OLD_COUNTRY_KM)?.country;
  const method = before && name.country && before !== name.country ? methodForCountry(name.country) : null;
  const km = Math.round(distanceKm(settings.location, point));
  log('location-followed', { from: label, to: name.label, km, method: method ?? settings.method });
  return {
    location: { label: name.label, lat: point.lat, lng: point.lng, ...(zone && { zone }) },
    method,
  };
}

/** Applies a move to the settings as they are by now. */
export const withPlaceOf =
  ({ location, method }: Move) =>
  (settings: Settings): Settings => ({
    ...settings,
    location,
    method: method ?? settings.method,
    masjidToday: masjidTodayAfterMove(settings, location),
  });

/**
 * Applies a move that took its time: not if the user has chosen another place meanwhile, or no longer follows the
 * phone.
 */
export const withPlaceFollowed = (from: GeoPoint, move: Move) => (settings: Settings) =>
  settings.followLocation && isSamePlace(settings.location, from) ? withPlaceOf(move)(settings) : settings;

/** Whether a place is still the very same: its coordinates are never rounded. */
export const isSamePlace = (place: GeoPoint, { lat, lng }: GeoPoint) =>
  place.lat === lat && place.lng === lng;

function nameFromCity(cities: CityList, { lat, lng }: GeoPoint): PlaceName | null {
  const city = nearestCity(cities, lat, lng, NAMED_KM);
  return city && { label: cityLabel(city), country: city.country };
}

const unnamedPlace = (i18n: I18n) => i18n.t('settings.location.custom');
