import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { computePrayerContext } from '@/core/prayer/context';
import { movePhoneTo } from '@/core/test-setup';
import { type AmbientKind, ambientKind, chromeShift, dimming, rotationSlot, sceneDimLevel } from './ambient';

movePhoneTo('Asia/Kathmandu'); // its clock stands at a quarter of an hour

test('each slot of the clock has its picture', () => {
  const slots = ['10:00', '10:11', '10:12', '10:24'].map((time) =>
    rotationSlot(new Date(`2026-03-06T${time}`)),
  );
  expect(slots.map((slot) => slot - slots[0])).toEqual([0, 0, 1, 2]);
  const round = (...available: AmbientKind[]) =>
    Array.from({ length: 5 }, (_, slot) => ambientKind(slot, available)).join(' ');
  expect(round('art', 'ayah', 'names', 'calendar')).toBe('art ayah names calendar ayah');
  expect(round('art', 'ayah', 'calendar')).toBe('art ayah art calendar ayah');
  expect(round()).toBe('art art art art art');
  expect(ambientKind(7, ['ayah', 'calendar'])).toBe('calendar');
  expect(ambientKind(-1, ['art', 'ayah', 'names', 'calendar'])).toBe('ayah');
});

test('the chrome moves a little each quarter of an hour', () => {
  expect(chromeShift(new Date(0))).toEqual({ x: -8, y: -6 });
  expect(chromeShift(new Date(899_999))).toEqual({ x: -8, y: -6 });
  for (let step = 0; step < 500; step++) {
    const { x, y } = chromeShift(new Date(step * 900_000));
    expect(Math.max(Math.abs(x), Math.abs(y))).toBeLessThanOrEqual(12);
  }
});

test('the display dims late at night, and more when nobody uses the remote', () => {
  const settings = toCalcSettings({
    ...defaultSettings(),
    location: { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' },
  });
  // Isha at 18:13, fajr at 06:00.
  const at = (time: string, minutesAlone: number, allowed?: boolean) => {
    const now = new Date(time);
    const since = new Date(Number(now) - minutesAlone * 60_000);
    return dimming(computePrayerContext(now, settings), since, allowed);
  };
  expect(at('2026-01-14T12:00Z', 119)).toEqual({ level: 0, safeMode: false });
  expect(at('2026-01-14T12:00Z', 120)).toEqual({ level: 0.35, safeMode: true });
  expect(at('2026-01-15T01:00Z', 120, false)).toEqual({ level: 0.2, safeMode: false });
  expect(at('2026-01-14T19:30Z', 0).level).toBe(0);
  expect(at('2026-01-15T05:40Z', 0).level).toBe(0);
  expect(
    [
      [0, 100],
      [0, 40],
      [0.35, 70],
      [0.2, 85],
      [0.2, 120],
    ].map(([level, brightness]) => sceneDimLevel(level, brightness)),
  ).toEqual([0, 0.6, 0.545, 0.32, 0.2]);
});
