import { HOUR_MS, MINUTE_MS } from '@/core/numbers';

/** A calendar day as year-month-day, such as 2024-03-15. Sorted as text, days are in order. */
export type CivilDate = string;

export const ZONE_NAME_MAX = 64;

export function civilDateAt(instant: Date): CivilDate {
  return formatCivilDate(instant.getFullYear(), instant.getMonth(), instant.getDate());
}

/** Days from 1970-01-01 to the phone's date at the instant, whatever its hour. */
export function dayNumberOf(instant: Date): number {
  return Date.UTC(instant.getFullYear(), instant.getMonth(), instant.getDate()) / (24 * HOUR_MS);
}

export function addDays(date: CivilDate, days: number): CivilDate {
  return utcDate(new Date(utcMidnight(date, days)));
}

/** 0 is Sunday. */
export function weekdayOf(date: CivilDate): number {
  return new Date(utcMidnight(date)).getUTCDay();
}
export const FRIDAY = 5;

/** 0 on a Friday. */
export const daysToFriday = (date: CivilDate): number => (FRIDAY - weekdayOf(date) + 7) % 7;

/** The phone's local midnight that begins the date. */
export function toLocalDate(date: CivilDate): Date {
  return localInstant(date, 0);
}

let epoch = 0;
/** The phone's zone, and whether the dates of JavaScript still use the one before. */
let deviceZone = { name: '', epoch: -1, isStale: false };

/** Call this when the phone's zone has changed. Caches for that zone compare `deviceZoneEpoch` and rebuild. */
export function deviceZoneChanged(): void {
  epoch += 1;
}

export function deviceZoneEpoch(): number {
  return epoch;
}

/** The zone's offset in whole minutes east of UTC, or null for a zone that the platform doesn't know. */
export function zoneOffsetMinutes(zone: string, instant: Date): number | null {
  const format = formatterFor(zone);
  if (!format) return null;
  try {
    const read: Partial<Record<Intl.DateTimeFormatPartTypes, number>> = {};
    for (const { type, value } of format.formatToParts(instant)) read[type] = Number(value);
    const { year = NaN, month = NaN, day = NaN, hour = NaN, minute = NaN, second = NaN } = read;
    // Some platforms write midnight as 24.
    const wallClock = Date.UTC(year, month - 1, day, hour % 24, minute, second);
    const offset = Math.round((wallClock - Math.floor(instant.getTime() / 1000) * 1000) / MINUTE_MS);
    return Number.isFinite(offset) ? offset : null;
  } catch {
    return null;
  }
}

export function zoneKnown(zone: string): boolean {
  return formatterFor(zone) !== null;
}

/** Trims a zone name. "" for what can't be one. Doesn't check whether the platform knows the zone. */
export function zoneNameOf(value: unknown): string {
  const name = typeof value === 'string' ? value.trim() : '';
  return name.length <= ZONE_NAME_MAX && /^[\w+\-/]+$/.test(name) ? name : '';
}

export function placeDateAt(instant: Date, zone: string): CivilDate {
  const wallClock = placeClock(instant, zone);
  return wallClock ? utcDate(wallClock) : civilDateAt(instant);
}

/** The date at the user's place. */
export const todayAt = (now: Date, { location }: { location: { zone?: string } }): CivilDate =>
  placeDateAt(now, location.zone ?? '');

/** Minutes since the place's midnight, seconds as a fraction. */
export function zoneMinutesAt(instant: Date, zone: string): number {
  const wallClock = placeClock(instant, zone);
  return wallClock
    ? wallClock.getUTCHours() * 60 + wallClock.getUTCMinutes() + wallClock.getUTCSeconds() / 60
    : instant.getHours() * 60 + instant.getMinutes() + instant.getSeconds() / 60;
}

/**
 * The instant at which the place's clock shows that minute of the date. A time that comes twice means its first
 * coming; one that is skipped is read on the old clock.
 */
export function zoneInstant(date: CivilDate, minute: number, zone: string): Date {
  if (hasDatesOf(zone)) return localInstant(date, minute);
  const wallClock = utcMidnight(date) + minute * MINUTE_MS;
  const offsetAt = (time: number) => zoneOffsetMinutes(zone, new Date(time));
  const before = offsetAt(wallClock - 36 * HOUR_MS);
  const after = offsetAt(wallClock + 36 * HOUR_MS);
  if (before === null || after === null) return localInstant(date, minute);

  const onOldClock = wallClock - before * MINUTE_MS;
  if (before === after || offsetAt(onOldClock) === before) return new Date(onOldClock);
  const onNewClock = wallClock - after * MINUTE_MS;
  return new Date(offsetAt(onNewClock) === after ? onNewClock : onOldClock);
}

const formats = new Map<string, Intl.DateTimeFormat | null>();

function formatterFor(zone: string): Intl.DateTimeFormat | null {
  if (!zone) return null;
  let format = formats.get(zone);
  if (format === undefined) {
    format = buildFormatter(zone);
    formats.set(zone, format);
  }
  return format;
}

function buildFormatter(timeZone: string): Intl.DateTimeFormat | null {
  try {
    return new Intl.DateTimeFormat('en-US', {
      timeZone,
      calendar: 'gregory',
      hourCycle: 'h23',
      year: 'numeric',
      month: 'numeric',
      day: 'numeric',
      hour: 'numeric',
      minute: 'numeric',
      second: 'numeric',
    });
  } catch {
    return null;
  }
}

/** The same as `deviceTimeZone`, but read only once until the phone's zone changes. */
export function deviceZoneName(): string {
  if (deviceZone.epoch !== epoch)
    deviceZone = { name: deviceTimeZone(), epoch, isStale: isDateZoneStale(new Date()) };
  return deviceZone.name;
}

/** The phone's zone name, or "". */
export function deviceTimeZone(): string {
  const { Temporal } = globalThis as { Temporal?: { Now: { timeZoneId: () => string } } };
  try {
    // Building a formatter for its name takes a fifth of a millisecond, and the clock asks at each minute.
    return Temporal?.Now.timeZoneId() ?? (new Intl.DateTimeFormat().resolvedOptions().timeZone || '');
  } catch {
    return '';
  }
}

/** Whether the dates of JavaScript still use a zone that the phone has left. */
export function isDateZoneStale(now: Date): boolean {
  const zone = deviceTimeZone();
  // The old and the new zone may show the same time until one of them changes its clocks.
  const instants = [now, ...[0, 6].map((month) => new Date(now.getFullYear(), month))];
  return instants.some((at) => {
    const offset = zoneOffsetMinutes(zone, at);
    return offset !== null && offset !== -at.getTimezoneOffset();
  });
}

/** Whether a zone's clock shows another time than the phone's. */
export function clockDiffers(zone: string, now: Date): boolean {
  const offset = isDeviceZone(zone) ? null : zoneOffsetMinutes(zone, now);
  return offset !== null && offset !== -now.getTimezoneOffset();
}

function isDeviceZone(zone: string): boolean {
  return !zone || zone === deviceZoneName() || !zoneKnown(zone);
}

/** Whether the dates of JavaScript show the zone's clock. */
const hasDatesOf = (zone: string) => isDeviceZone(zone) && !deviceZone.isStale;

/** The place's wall clock, to be read in UTC, or null if the phone's own clock serves. */
function placeClock(instant: Date, zone: string): Date | null {
  const offset = hasDatesOf(zone) ? null : zoneOffsetMinutes(zone, instant);
  return offset === null ? null : new Date(instant.getTime() + offset * MINUTE_MS);
}

function localInstant(date: CivilDate, minute: number): Date {
  const [year, month, day] = date.split('-').map(Number);
  return new Date(year, month - 1, day, 0, minute);
}

function utcMidnight(date: CivilDate, laterDays = 0): number {
  const [year, month, day] = date.split('-').map(Number);
  return Date.UTC(year, month - 1, day + laterDays);
}

function utcDate(instant: Date): CivilDate {
  return formatCivilDate(instant.getUTCFullYear(), instant.getUTCMonth(), instant.getUTCDate());
}

function formatCivilDate(year: number, monthIndex: number, day: number): CivilDate {
  const twoDigits = (part: number) => String(part).padStart(2, '0');
  return `${year}-${twoDigits(monthIndex + 1)}-${twoDigits(day)}`;
}
