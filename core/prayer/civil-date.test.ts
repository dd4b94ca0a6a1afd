import { afterEach, expect, test, vi } from 'vitest';
import { movePhoneTo } from '@/core/test-setup';
import {
  addDays,
  civilDateAt,
  deviceZoneChanged,
  isDateZoneStale,
  placeDateAt,
  toLocalDate,
  weekdayOf,
  zoneInstant,
  zoneKnown,
  zoneMinutesAt,
  zoneNameOf,
  zoneOffsetMinutes,
} from './civil-date';

afterEach(() => movePhoneTo('UTC'));

test('days are counted through leap days, month ends and year ends', () => {
  expect(addDays('2024-02-28', 1)).toBe('2024-02-29');
  expect(addDays('2024-12-31', 1)).toBe('2025-01-01');
  expect(addDays('2025-01-01', -1)).toBe('2024-12-31');
  expect(addDays('2024-02-29', 366)).toBe('2025-03-01');
  expect(weekdayOf('2024-03-15')).toBe(5);
});

test.each([
  ['Asia/Kolkata', '2024-03-15T12:00:30.500Z', 330],
  ['UTC', '2024-03-15T12:00:00Z', 0],
  ['America/New_York', '2024-01-15T05:00:00Z', -300], // its midnight
  ['Asia/Kathmandu', '1969-07-20T20:17:40.900Z', 330], // before 1970, with a fraction of a second
  ['Nowhere/Land', '2024-03-15T12:00:00Z', null],
  ['', '2024-03-15T12:00:00Z', null],
])('%s at %s is %s minutes east', (zone, instant, offset) => {
  expect(zoneOffsetMinutes(zone, new Date(instant))).toBe(offset);
  expect(zoneKnown(zone)).toBe(offset !== null);
});

test('an impossible instant has no offset', () => {
  expect(zoneOffsetMinutes('Asia/Kolkata', new Date(NaN))).toBeNull();
});

test('the place has its own date and minute, the phone stands in where its zone is unknown', () => {
  movePhoneTo('America/New_York');
  const noon = new Date('2024-03-15T12:00:45Z');
  expect(placeDateAt(noon, 'Pacific/Kiritimati')).toBe('2024-03-16');
  expect(zoneMinutesAt(noon, 'Pacific/Kiritimati')).toBe(120.75);
  for (const zone of ['', 'America/New_York', 'Nowhere/Land']) {
    expect(placeDateAt(noon, zone)).toBe('2024-03-15');
    expect(zoneMinutesAt(noon, zone)).toBe(480.75);
    expect(zoneInstant('2024-03-15', 480, zone)).toEqual(new Date('2024-03-15T12:00:00Z'));
  }
});

test.each([
  ['2024-11-03', 90, '2024-11-03T05:30:00Z'], // 01:30 comes twice: the first
  ['2024-11-03', 150, '2024-11-03T07:30:00Z'],
  ['2024-03-10', 150, '2024-03-10T07:30:00Z'], // 02:30 is skipped: 03:30 on the new clock
  ['2024-03-10', 60, '2024-03-10T06:00:00Z'],
  ['2024-03-10', 1500, '2024-03-11T05:00:00Z'], // past midnight
])('in New York, %s at minute %i is %s, on whichever phone', (date, minute, instant) => {
  for (const phone of ['Asia/Tokyo', 'America/New_York']) {
    movePhoneTo(phone);
    expect(zoneInstant(date, minute, 'America/New_York')).toEqual(new Date(instant));
  }
});

test.each([
  ['Europe/London', '2025-03-30'],
  ['Australia/Lord_Howe', '2025-04-06'], // by half an hour
  ['America/Santiago', '2025-09-07'], // at midnight
])('around its change of clocks, %s reads the same from afar as on a phone there', (zone, date) => {
  const noonBefore = new Date(`${addDays(date, -1)}T12:00:00Z`).getTime();
  const instants = Array.from({ length: 96 }, (_, half) => new Date(noonBefore + half * 1_800_000));
  const read = () => instants.map((instant) => [placeDateAt(instant, zone), zoneMinutesAt(instant, zone)]);
  movePhoneTo('Asia/Tokyo');
  const fromAfar = read();
  movePhoneTo(zone);
  expect(fromAfar).toEqual(read());
});

test('a place’s times are right also where the script engine still counts in the zone that the phone has left', () => {
  movePhoneTo('Asia/Karachi');
  const now = new Date('2024-07-01T12:00:00Z');
  expect(isDateZoneStale(now)).toBe(false);
  now.getTimezoneOffset = () => -60;
  expect(isDateZoneStale(now)).toBe(true);

  vi.stubGlobal('Temporal', { Now: { timeZoneId: () => 'Pacific/Marquesas' } });
  deviceZoneChanged();
  expect(placeDateAt(now, 'Pacific/Marquesas')).toBe('2024-07-01');
  expect(zoneMinutesAt(now, 'Pacific/Marquesas')).toBe(150);
  expect(zoneInstant('2024-07-01', 150, 'Pacific/Marquesas')).toEqual(now);

  movePhoneTo('Europe/London');
  vi.stubGlobal('Temporal', { Now: { timeZoneId: () => 'Africa/Lagos' } });
  expect(isDateZoneStale(new Date('2024-07-01T12:00:00Z'))).toBe(true); // only in winter do their clocks differ
  vi.unstubAllGlobals();
});

test('the phone’s zone is read again once it has changed', () => {
  movePhoneTo('Asia/Tokyo');
  const evening = new Date('2024-03-15T20:00:00Z');
  expect(civilDateAt(evening)).toBe('2024-03-16');
  expect(placeDateAt(evening, 'Europe/London')).toBe('2024-03-15');
  movePhoneTo('Europe/London');
  expect(placeDateAt(evening, 'Europe/London')).toBe('2024-03-15');
  expect(toLocalDate('2024-07-01')).toEqual(new Date('2024-06-30T23:00:00Z'));
});

test.each([
  ['  Europe/London ', 'Europe/London'],
  ['Etc/GMT+5', 'Etc/GMT+5'],
  ['Europe London', ''],
  ['a'.repeat(65), ''],
  ['a'.repeat(64), 'a'.repeat(64)],
  [5, ''],
  ['', ''],
])('zone name of %j is %j', (value, name) => {
  expect(zoneNameOf(value)).toBe(name);
});
