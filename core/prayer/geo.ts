// Distances and directions on the Earth, and the qibla.

/** A place on the Earth in degrees, north and east positive. */
export type GeoPoint = { lat: number; lng: number };

export type QiblaBearing = { bearing: number | null; distanceKm: number };

export const KAABA: GeoPoint = { lat: 21.4225, lng: 39.8262 };

/** Twice the mean radius, in kilometres. */
const EARTH_DIAMETER = 12_742.0176;
/** Nearer than this to the Kaaba, every way is right. */
const AT_KAABA_KM = 0.01;

/** The same direction from 0 up to 360. */
export const normalizeDegrees = (angle: number) => ((angle % 360) + 360) % 360;

/** The short way from one direction to another: from -180 up to 180, positive clockwise. */
export const angleBetween = (from: number, to: number) => normalizeDegrees(to - from + 180) - 180;

/** The haversine formula. */
export function distanceKm(a: GeoPoint, b: GeoPoint) {
  const h =
    Math.sin(radians(b.lat - a.lat) / 2) ** 2 +
    Math.cos(radians(a.lat)) * Math.cos(radians(b.lat)) * Math.sin(radians(b.lng - a.lng) / 2) ** 2;
  // Rounding can lift h above 1 for points on opposite sides of the Earth.
  return EARTH_DIAMETER * Math.asin(Math.min(1, Math.sqrt(h)));
}

/** The way to set out from a to reach b by the shortest path, clockwise from true north. */
export function initialBearing(a: GeoPoint, b: GeoPoint) {
  const from = radians(a.lat);
  const to = radians(b.lat);
  const east = radians(b.lng - a.lng);
  const y = Math.sin(east) * Math.cos(to);
  const x = Math.cos(from) * Math.sin(to) - Math.sin(from) * Math.cos(to) * Math.cos(east);
  return normalizeDegrees((Math.atan2(y, x) * 180) / Math.PI);
}

export function qibla(from: GeoPoint): QiblaBearing {
  const distance = distanceKm(from, KAABA);
  return { distanceKm: distance, bearing: distance < AT_KAABA_KM ? null : initialBearing(from, KAABA) };
}

/** Reads degrees as a maps app shows them, also with a comma. Null for anything else. */
export function parseDegrees(text: string, max: 90 | 180): number | null {
  const plain = text.trim().replace(',', '.');
  const degrees = /^[+-]?\d{1,3}(\.\d+)?$/.test(plain) ? Number(plain) : Number.NaN;
  return Math.abs(degrees) <= max ? degrees : null;
}

const radians = (degrees: number) => (degrees * Math.PI) / 180;
