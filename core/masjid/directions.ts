import type { GeoPoint } from '@/core/prayer/geo';

/** The way to a place, on the map service that a phone opens by itself. */
const DIRECTIONS = {
  android: 'https://www.google.com/maps/dir/?api=1&destination=',
  ios: 'https://maps.apple.com/?daddr=',
};

export const directionsUrl = ({ lat, lng }: GeoPoint, platform: string) =>
  `${linkFor(platform)}${lat},${lng}`;

/** Null if there is no address. */
export function directionsToAddress(address: string, platform: string): string | null {
  // A text that was cut to its length can end in half a character, which no link can hold.
  const target = address.replace(/[\uD800-\uDFFF]/gu, '').trim();
  return target ? linkFor(platform) + encodeURIComponent(target) : null;
}

const linkFor = (platform: string) => (platform === 'ios' ? DIRECTIONS.ios : DIRECTIONS.android);
