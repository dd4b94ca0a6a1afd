import { expect, test } from 'vitest';
import { isPlaceId } from '@/core/other-devices/known-ids';
import { keyframeAt, PLACES, placeForDay } from './scenes';

const today = {
  date: '2026-12-17',
  fajr: new Date('2026-12-17T05:50Z'),
  sunrise: new Date('2026-12-17T08:00Z'),
  dhuhr: new Date('2026-12-17T12:00Z'),
  asr: new Date('2026-12-17T13:40Z'),
  maghrib: new Date('2026-12-17T15:50Z'),
  isha: new Date('2026-12-17T17:40Z'),
  redTwilight: null,
};

test.each([
  ['05:49', 'qiyam', 'qiyam', 1],
  ['05:50', 'qiyam', 'fajr', 0],
  ['05:55', 'qiyam', 'fajr', 0.5],
  ['06:00', 'fajr', 'fajr', 1],
  ['09:00', 'sunrise', 'day', 0],
  ['12:00', 'day', 'dhuhr', 0],
  ['19:45', 'isha', 'qiyam', 0.5],
  ['23:59', 'qiyam', 'qiyam', 1],
])('at %s the picture goes from %s to %s: %f', (clock, from, to, t) => {
  expect(keyframeAt({ at: new Date(`2026-12-17T${clock}Z`), today })).toEqual({ from, to, t });
});

test('on a very short day noon is not replaced by the morning', () => {
  const short = { ...today, sunrise: new Date('2026-12-17T11:30Z') };
  expect(keyframeAt({ at: new Date('2026-12-17T12:35Z'), today: short }).to).toBe('dhuhr');
});

test('places take turns from day to day, and the chosen one stays', () => {
  const idOn = (date: string, choice = 'rotate') =>
    placeForDay(PLACES, new Date(`${date}T00:30`), choice)?.id;
  expect(idOn('1970-01-01')).toBe('coast-domes');
  expect(idOn('2026-12-17')).toBe('earth-dawn');
  expect(idOn('2026-12-18')).toBe('mars-sunset');
  expect(idOn('1969-12-31')).toBe('spiral-galaxy');
  expect(idOn('2026-12-17', 'nebula')).toBe('nebula');
  expect(idOn('2026-12-17', 'no-such-place')).toBe('earth-dawn');

  const cycle = PLACES.map((_, day) => placeForDay(PLACES, new Date(2026, 2, 25 + day), 'rotate'));
  expect(new Set(cycle)).toEqual(new Set(PLACES));
  const hidden = PLACES.map((place) => ({ ...place, reviewed: false }));
  expect(placeForDay(hidden, new Date(), 'nebula')).toBeUndefined();
  expect(isPlaceId('nebula')).toBe(true);
  expect(isPlaceId('rotate')).toBe(false);
});
