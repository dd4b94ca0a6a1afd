import type { Settings } from '@/core/document/document';
import { zoneNameOf } from '@/core/prayer/civil-date';
import { type GeoPoint, parseDegrees } from '@/core/prayer/geo';
import { needsFirstRun } from '@/core/shell/first-run';
import type { I18n } from '@/core/text/i18n';
import { cityLabel, type ListedCity, methodForCountry } from './cities';

/** What a place picker yields. `follow` is true only for the phone's own position. */
export type ChosenPlace = GeoPoint & {
  label: string;
  country: string | null;
  follow: boolean;
  /** "" if none is known. */
  zone: string;
};

export const cityChosen = (city: ListedCity): ChosenPlace => ({
  label: cityLabel(city),
  lat: city.lat,
  lng: city.lng,
  country: city.country,
  follow: false,
  zone: city.tz,
});

export function withChosenPlace(settings: Settings, place: ChosenPlace): Settings {
  const { label, lat, lng, country, follow } = place;
  const zone = zoneNameOf(place.zone);
  return {
    ...settings,
    location: { label, lat, lng, ...(zone && { zone }) },
    followLocation: follow,
    method: country && needsFirstRun(settings) ? methodForCountry(country) : settings.method,
    setupComplete: true,
  };
}

/** Says that the place no longer follows the phone, or null if it didn't before. */
export function placeNote(settings: Settings, { label, follow }: ChosenPlace, i18n: I18n): string | null {
  const ends = settings.setupComplete && settings.followLocation && !follow;
  return ends ? i18n.t('firstRun.place.followOff', { label }) : null;
}

/** Degrees as people type or paste them, also with a comma for the point. */
export function typedCoordinates(latitude: string, longitude: string): GeoPoint | null {
  const lat = parseDegrees(latitude, 90);
  const lng = parseDegrees(longitude, 180);
  return lat === null || lng === null ? null : { lat, lng };
}
