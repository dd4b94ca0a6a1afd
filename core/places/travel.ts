import type { Settings } from '@/core/document/document';
import { zoneNameOf, zoneOffsetMinutes } from '@/core/prayer/civil-date';
import type { GeoPoint } from '@/core/prayer/geo';
import { type CityList, nearestCity } from './cities';

// Prayer times follow the place in the settings, the phone's clock follows the phone. When the two part, the app
// asks whether the user has travelled. The clocks of a place are those of its own zone and of zones close by.

const PLACE_ZONE_KM = 100;
/** Zones of cities this close to a place also keep its clock. */
export const NEAR_ZONE_KM = 60;
const ENTRY_MAX = 110;

export type PhoneClock = { zone: string; offsetMinutes: number };
/** The labels of the place before and after it was moved by following the phone. */
export type PlaceMove = { from: string; to: string };
/** `diffMinutes` is how far the phone's clock is ahead of the place's. */
export type StillHereQuestion = { key: string; label: string; diffMinutes: number };

/** What is stored on the phone about the user's travels. */
type TravelRecord = { placeZone: string | null; stillHereKept: string | null; timesMovedAsked: boolean };

/** The time zone listed for the nearest city, or "" far from all of them. */
export function listedZoneAt(cities: CityList, lat: number, lng: number): string {
  return zoneNameOf(nearestCity(cities, lat, lng, PLACE_ZONE_KM)?.tz);
}

/** One time zone for each different clock at the place, its own first. */
export function placeZonesFrom(own: string, near: readonly string[], now: Date): string[] {
  const byClock = new Map<string, string>();
  for (const zone of [own, ...near]) {
    const clock = clockOf(zone, now);
    if (clock && !byClock.has(clock)) byClock.set(clock, zone);
  }
  return [...byClock.values()];
}

export function keepsClockOf(zone: string, zones: readonly string[], now: Date): boolean {
  const clock = clockOf(zone, now);
  return clock !== null && zones.some((each) => clockOf(each, now) === clock);
}

/** The zones remembered for the place; undefined when none were looked up yet. */
export function placeZonesKept(
  { placeZone }: Pick<TravelRecord, 'placeZone'>,
  place: GeoPoint,
): string[] | undefined {
  const head = entryHead(place);
  if (!placeZone?.startsWith(head)) return undefined;
  return placeZone.slice(head.length).split(',').filter(Boolean);
}

export function withPlaceZones<Device extends Pick<TravelRecord, 'placeZone'>>(
  device: Device,
  place: GeoPoint,
  zones: readonly string[],
): Device {
  const entry = (count: number) => entryHead(place) + zones.slice(0, count).join(',');
  let count = zones.length;
  while (count > 1 && entry(count).length > ENTRY_MAX) count -= 1;
  const placeZone = entry(count);
  return device.placeZone === placeZone ? device : { ...device, placeZone };
}

/** Names a phone's zone and a place. An answer holds until one of them changes. */
export const stillHereKey = ({ zone, offsetMinutes }: PhoneClock, { lat, lng }: GeoPoint): string =>
  `${zone || offsetMinutes}|${lat.toFixed(2)},${lng.toFixed(2)}`;

export function stillHereAsk(ask: {
  settings: Pick<Settings, 'setupComplete' | 'followLocation' | 'location'>;
  placeZones: readonly string[];
  phone: PhoneClock;
  device: Pick<TravelRecord, 'stillHereKept'>;
  now: Date;
}): StillHereQuestion | null {
  const { settings, placeZones, phone, device, now } = ask;
  if (!settings.setupComplete || settings.followLocation) return null;
  const offsets = placeZones.map((zone) => zoneOffsetMinutes(zone, now)).filter((offset) => offset !== null);
  if (offsets.length === 0 || offsets.includes(phone.offsetMinutes)) return null;
  const key = stillHereKey(phone, settings.location);
  if (device.stillHereKept === key) return null;
  return { key, label: settings.location.label, diffMinutes: phone.offsetMinutes - offsets[0] };
}

export function withStillHereKept<Device extends Pick<TravelRecord, 'stillHereKept'>>(
  device: Device,
  key: string,
): Device {
  return device.stillHereKept === key ? device : { ...device, stillHereKept: key };
}

/** Forgets an answer once the phone is in another zone: it doesn't hold when the user is back. */
export const withStillHereEnded = <Device extends Pick<TravelRecord, 'stillHereKept'>>(
  device: Device,
  key: string,
): Device =>
  device.stillHereKept === null || device.stillHereKept === key ? device : { ...device, stillHereKept: null };

/** Once on each phone, after its place was moved: whether to follow it while the app is closed as well. */
export function timesMovedAsk(ask: {
  settings: Pick<Settings, 'setupComplete' | 'followLocation' | 'followClosed'>;
  moved: PlaceMove | null;
  closedPossible: boolean;
  device: Pick<TravelRecord, 'timesMovedAsked'>;
}): PlaceMove | null {
  const { settings, moved, closedPossible, device } = ask;
  const due = settings.setupComplete && settings.followLocation && !settings.followClosed;
  return due && closedPossible && !device.timesMovedAsked ? moved : null;
}

export function withTimesMovedAsked<Device extends Pick<TravelRecord, 'timesMovedAsked'>>(
  device: Device,
): Device {
  return device.timesMovedAsked ? device : { ...device, timesMovedAsked: true };
}

/** The coordinates say which place the zones belong to. The 2 is the version of the format. */
const entryHead = ({ lat, lng }: GeoPoint) => `${lat.toFixed(4)},${lng.toFixed(4)}|2|`;

/** A zone's offsets in winter, in summer and now: zones that share them keep one clock this year. */
function clockOf(zone: string, now: Date): string | null {
  const year = now.getUTCFullYear();
  const moments = [new Date(Date.UTC(year, 0, 15, 12)), new Date(Date.UTC(year, 6, 15, 12)), now];
  const offsets = moments.map((moment) => zoneOffsetMinutes(zone, moment));
  return offsets.includes(null) ? null : offsets.join('|');
}
