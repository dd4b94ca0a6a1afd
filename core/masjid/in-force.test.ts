import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf, masjidToday, noMasjid } from '@/core/document/masjid';
import { createFriday } from '@/core/document/masjid-times';
import { addDays } from '@/core/prayer/civil-date';
import { distanceKm } from '@/core/prayer/geo';
import {
  asStored,
  effectiveMasjid,
  iqamahRuleOn,
  listedAdhanOn,
  masjidKey,
  masjidOutOfReach,
  masjidTimesDoor,
  masjidTodayAfterMove,
  masjidZone,
  withEffectiveMasjid,
} from './in-force';

const off = { mode: 'off', minutes: 10 };
const later = { mode: 'after', minutes: 20 } as const;
const fixed = { mode: 'at', minutes: 360 } as const;
const settings: Settings = {
  ...defaultSettings(),
  location: { label: 'Auckland', lat: -36.85, lng: 174.76, zone: 'Pacific/Auckland' },
  friday: createFriday('Noor', [{ khutbah: 780, prayer: null, label: '' }]),
  masjid: masjidOf({
    iqamah: { fajr: later },
    chimeMinutes: 20,
    place: { id: 'm1', name: 'Noor', lat: -36.85, lng: 174.76 },
    zone: 'Australia/Sydney',
    marks: { fajr: { since: '2026-02-01' } },
  }),
};
const now = new Date('2026-02-20T10:30:00Z'); // 23:30 in Auckland

test('the latest change that has begun decides the iqamah', () => {
  const changes = [
    { from: '2025-03-01', prayer: 'fajr', rule: fixed },
    { from: '2025-03-05', prayer: 'isha', rule: fixed },
    { from: '2025-03-10', prayer: 'fajr', rule: { mode: 'after', minutes: 5 } },
  ];
  const changing = { ...settings, masjid: masjidOf({ ...settings.masjid, changes }) };
  expect(
    ['2025-02-28', '2025-03-01', '2025-03-09', '2025-03-10', '2026-01-01'].map(
      (date) => iqamahRuleOn(changing, 'fajr', date).minutes,
    ),
  ).toEqual([20, 360, 360, 5, 5]);
});

test('listed adhans run from their first day to their last', () => {
  const from = '2026-03-01'; // a change of clocks lies in between
  const masjid = masjidOf({
    listedAdhan: { from, times: { fajr: Array.from({ length: 121 }, (_, i) => i) } },
  });
  const days = [-1, 0, 30, 120, 121];
  expect(days.map((day) => listedAdhanOn(masjid, 'fajr', addDays(from, day)))).toEqual([
    null,
    0,
    30,
    120,
    null,
  ]);
  expect(listedAdhanOn(masjid, 'asr', from)).toBeNull();
});

test('a masjid for today is in force through its last day at the place, with the user’s own chime', () => {
  const visited = { id: 'm2', name: 'Madinah Centre', lat: -36.9, lng: 174.8, until: '2026-02-20' };
  const today = masjidToday({ ...visited, masjid: { iqamah: { isha: fixed } }, zone: 'Pacific/Auckland' });
  const visiting = { ...settings, masjidToday: today };
  const seen = withEffectiveMasjid(visiting, now);
  expect(seen.friday).toEqual(createFriday('Madinah Centre', []));
  expect(seen.masjid).toStrictEqual({
    ...noMasjid(),
    iqamah: { ...noMasjid().iqamah, isha: fixed },
    chimeMinutes: 20,
    place: { id: 'm2', name: 'Madinah Centre', lat: -36.9, lng: 174.8, website: null },
    zone: 'Pacific/Auckland',
  });
  expect(withEffectiveMasjid(visiting, new Date(now.getTime() + 30 * 60_000))).toBe(visiting);
  expect(withEffectiveMasjid(asStored(visiting), now).masjid).toBe(settings.masjid);
  expect(asStored(settings)).toBe(settings);
});

test('a masjid for today stays through a move, but not back near the user’s own', () => {
  const visited = { id: 'm2', name: 'Madinah Centre', lat: -36.9, lng: 174.8, until: '2026-02-20' };
  const visiting = { ...settings, masjidToday: masjidToday(visited) };
  const kmAway = (km: number) => ({ lat: -36.85 + km / 111.2, lng: settings.location.lng });
  expect(masjidTodayAfterMove(visiting, kmAway(21))).toBe(visiting.masjidToday);
  expect(masjidTodayAfterMove(visiting, kmAway(19))).toBeNull();
  expect(masjidTodayAfterMove({ ...visiting, masjid: noMasjid() }, kmAway(0))).toBe(visiting.masjidToday);
});

test('someone who travels far has no masjid until they are back', () => {
  const place = { ...settings.location, lat: -36.85 - 0.89 };
  const near = { ...settings, followLocation: true, location: place };
  const far = { ...near, location: { ...place, lat: -36.85 - 0.91 } };
  expect(masjidOutOfReach(near)).toBeNull();
  expect(withEffectiveMasjid(near, now)).toBe(near);
  const { name, masjid, away } = effectiveMasjid(far, now);
  expect(away).toBe(distanceKm(far.location, settings.location));
  expect([name, masjid.iqamah.fajr, masjid.chimeMinutes]).toEqual(['', off, 20]);
  expect(masjidOutOfReach({ ...far, followLocation: false })).toBeNull();
});

test('the masjid’s clock is its own, else that of the place', () => {
  expect(masjidZone(settings)).toBe('Australia/Sydney');
  expect(masjidZone(settings, { ...settings.masjid, zone: 'Mars/Olympus' })).toBe('Pacific/Auckland');
  expect(masjidZone(defaultSettings())).toBe('');
});

test('a masjid is known by the first of its ids, address, adding and name', () => {
  const friday = { masjid: 'Noor' };
  const source = { url: 'https://noor.example', vendor: 'page', fetchedAt: '2026-01-01T00:00:00.000Z' };
  const added = { at: '2026-01-02T00:00:00.000Z' };
  const place = { id: null, name: 'Noor', lat: 1, lng: 1 };
  const keys = [
    { place: { ...place, id: 'm1' }, source, added },
    { unplaced: { id: 'm3' }, source, added },
    { place, source, added },
    { place, added },
    { place },
  ].map((stored) => masjidKey(masjidOf(stored), friday));
  expect(keys).toEqual(['id:m1', 'id:m3', 'url:https://noor.example', `added:${added.at}`, 'name:Noor']);
});

test('a masjid that the user added has a page for its times', () => {
  const settings = defaultSettings();
  expect(masjidTimesDoor(settings)).toBe('/masjid');
  const added = { at: '2026-03-01T10:00:00.000Z', shared: false } as NonNullable<
    typeof settings.masjid.added
  >;
  const own = { ...settings, masjid: { ...settings.masjid, added } };
  expect(masjidTimesDoor(own)).toEqual({ pathname: '/masjid-page', params: { key: `added:${added.at}` } });
});
