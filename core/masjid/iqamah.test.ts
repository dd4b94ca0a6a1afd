import { describe, expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { addDays, type CivilDate, zoneInstant, zoneMinutesAt } from '@/core/prayer/civil-date';
import { dayEvents } from '@/core/prayer/day';
import { FARD, type FardPrayer, METHODS } from '@/core/prayer/terms';
import { iqamahEvents, iqamahOf, iqamahOutside } from './iqamah';

const zone = 'America/New_York';
const newYork = { label: 'New York', lat: 40.71, lng: -74.01, zone };

const settingsWith = (masjid: object, more: Partial<Settings> = {}): Settings => ({
  ...defaultSettings(),
  location: newYork,
  method: 'isna',
  masjid: masjidOf(masjid),
  ...more,
});
const after = (minutes: number) => ({ mode: 'after', minutes });
const at = (minutes: number) => ({ mode: 'at', minutes });
const minutesAfter = (instant: Date, minutes: number) => new Date(Number(instant) + minutes * 60_000);
const startOf = (settings: Settings, date: CivilDate, prayer: FardPrayer) =>
  dayEvents(date, toCalcSettings(settings))[prayer];
const iqamah = (settings: Settings, date: CivilDate, prayer: FardPrayer) =>
  iqamahOf(prayer, startOf(settings, date, prayer), settings)?.at ?? null;

test.each(['2025-03-09', '2025-11-02'])(
  'on %s, when the clocks change, fixed and counted times hold',
  (date) => {
    const settings = settingsWith({ iqamah: { dhuhr: at(13 * 60 + 30), asr: after(10) } });
    const utc = date === '2025-03-09' ? '17:30' : '18:30';
    expect(iqamah(settings, date, 'dhuhr')).toEqual(new Date(`${date}T${utc}:00Z`));
    expect(iqamah(settings, date, 'asr')).toEqual(minutesAfter(startOf(settings, date, 'asr'), 10));
    expect(iqamah(settings, date, 'isha')).toBeNull();
  },
);

test('a Friday has its sessions in the place of dhuhr’s iqamah', () => {
  const friday = fridayOf({ sessions: [{ khutbah: 13 * 60 + 20, prayer: 815 }, { prayer: 14 * 60 + 30 }] });
  const settings = settingsWith({ iqamah: { dhuhr: after(10) } }, { friday });
  const day = (date: CivilDate) =>
    iqamahEvents(zoneInstant(date, 0, zone), zoneInstant(date, 1439, zone), settings);
  const start = startOf(settings, '2026-07-03', 'dhuhr');
  const common = { prayer: 'dhuhr', start, zone, jumuah: true };
  const [khutbah, first, second] = ['17:20', '17:35', '18:30'].map(
    (clock) => new Date(`2026-07-03T${clock}:00Z`),
  );
  expect(day('2026-07-03')).toEqual([
    { ...common, key: '2026-07-03:dhuhr', at: khutbah, prayedAt: first, session: 0 },
    { ...common, key: '2026-07-03:dhuhr:2', at: second, prayedAt: second, session: 1 },
  ]);
  expect(iqamahOf('dhuhr', start, settings)?.session).toBe(0);

  // Dhuhr begins at 13:01. The khutbah may come before it, but not the prayer.
  const sessionOf = (...sessions: object[]) =>
    iqamahOf('dhuhr', start, { ...settings, friday: fridayOf({ sessions }) })?.session;
  expect(
    [{ khutbah: 770, prayer: 800 }, { khutbah: 770 }, { khutbah: 740 }].map((one) => sessionOf(one)),
  ).toEqual([0, 0, undefined]);
  expect(day('2026-07-04')).toMatchObject([{ key: '2026-07-04:dhuhr', jumuah: false }]);
});

test('the masjid’s own adhan counts while it is near the calculated one and not typed over', () => {
  const date = '2026-07-04';
  const plain = settingsWith({ iqamah: { asr: after(10) } });
  const start = startOf(plain, date, 'asr');
  const minute = Math.round((Number(start) - Number(zoneInstant(date, 0, zone))) / 60_000);
  const listed = (later: number, marks = {}) =>
    settingsWith({ ...plain.masjid, marks, listedAdhan: { from: date, times: { asr: [minute + later] } } });
  const later = (settings: Settings) => {
    const time = iqamah(settings, date, 'asr');
    return time && (Number(time) - Number(start)) / 60_000;
  };
  expect([0, 20, 90, 91, -5, -20].map((minutes) => later(listed(minutes)))).toEqual([
    10,
    30,
    100,
    10,
    5,
    null,
  ]);
  expect(later(listed(20, { asr: { since: date } }))).toBe(10);
});

test('isha’s iqamah can fall after midnight', () => {
  const { adjustments } = defaultSettings();
  const masjid = { iqamah: { isha: after(90) } };
  const settings = settingsWith(masjid, { adjustments: { ...adjustments, isha: 30 } });
  const start = startOf(settings, '2026-06-21', 'isha');
  const soonAfterMidnight = [5, 60].map((minute) => zoneInstant('2026-06-22', minute, zone));
  const found = iqamahEvents(soonAfterMidnight[0], soonAfterMidnight[1], settings);
  expect(found).toMatchObject([{ key: '2026-06-21:isha', at: minutesAfter(start, 90) }]);
  expect(iqamahOf('isha', start, settings)).toEqual({ ...found[0], inTime: true });

  // A masjid followed for that evening only is still the one to go to.
  const visited = { id: 'm2', name: 'Salaam', lat: 40.72, lng: -74.01, website: null, friday: null };
  const today = { ...visited, until: '2026-06-21', masjid: masjidOf(masjid) };
  const visiting = { ...settings, masjid: masjidOf({}), masjidToday: today };
  expect(iqamahEvents(soonAfterMidnight[0], soonAfterMidnight[1], visiting)).toEqual(found);
});

test('a fixed time outside its prayer is no iqamah, and is reported', () => {
  const date = '2026-07-04';
  const settings = settingsWith({ iqamah: { fajr: at(6 * 60), dhuhr: at(12 * 60), isha: after(5) } });
  expect([iqamah(settings, date, 'fajr'), iqamah(settings, date, 'dhuhr')]).toEqual([null, null]);
  const outside = iqamahOutside(settings, date, { maghrib: { mode: 'at', minutes: 23 * 60 } });
  expect(outside.map(({ prayer, side, edge }) => [prayer, side, edge])).toEqual([
    ['fajr', 'after', 'sunrise'],
    ['dhuhr', 'before', 'dhuhr'],
    ['maghrib', 'after', 'isha'],
  ]);
  const shafii = iqamahOutside({ ...settings, school: 'shafii' }, date, {
    maghrib: { mode: 'at', minutes: 23 * 60 },
  });
  expect(shafii[2].edge).toBe('end'); // of the red twilight
});

test('a fixed maghrib that the longer days have left behind isn’t shown, one by a rounded timetable is', () => {
  const date = '2026-07-04';
  const sunset = zoneMinutesAt(startOf(settingsWith({}), date, 'maghrib'), zone);
  const settings = (minutes: number) => settingsWith({ iqamah: { maghrib: at(sunset + minutes) } });
  const before = [-4, -3, -2, 0];
  expect(before.map((minutes) => iqamah(settings(minutes), date, 'maghrib') !== null)).toEqual([
    false,
    false,
    true,
    true,
  ]);
  expect(before.map((minutes) => iqamahOutside(settings(minutes), date).length)).toEqual([1, 1, 0, 0]);
});

test('a masjid out of reach has no iqamah, one for today has its own', () => {
  const place = { id: 'm1', name: 'Noor', lat: 41.9, lng: -87.6 };
  const settings = settingsWith({ place, iqamah: { asr: after(10) } });
  const date = '2026-07-04';
  expect(iqamah({ ...settings, followLocation: true }, date, 'asr')).toBeNull();
  const masjid = masjidOf({ iqamah: { asr: after(25) } });
  const visited = { id: 'm2', name: 'Salaam', lat: 40.72, lng: -74.01, website: null };
  const masjidToday = { ...visited, until: date, masjid, friday: null };
  const visiting = { ...settingsWith({ iqamah: { asr: after(10) } }), masjidToday };
  const minutes = [date, addDays(date, 1)].map(
    (day) => (Number(iqamah(visiting, day, 'asr')) - Number(startOf(visiting, day, 'asr'))) / 60_000,
  );
  expect(minutes).toEqual([25, 10]);
});

test('a fajr that begins before midnight has its iqamah too', () => {
  const location = { label: 'On another clock', lat: 51.5, lng: -0.12, zone: 'America/New_York' };
  const settings = settingsWith({ iqamah: { fajr: after(20) } }, { location });
  const start = startOf(settings, '2026-06-21', 'fajr');
  expect(start.toISOString()).toMatch(/^2026-06-21T0[0-3]/); // still the 20th on that clock
  const event = iqamahOf('fajr', start, settings);
  expect(event?.at).toEqual(minutesAfter(start, 20));
  expect(iqamahEvents(start, minutesAfter(start, 30), settings)).toMatchObject([{ key: event?.key }]);
});

describe('a masjid’s usual fajr and isha are shown on every day of a year, and no time jumps', () => {
  test.each([
    ['London', 51.51, -0.13, 'Europe/London'],
    ['Birmingham', 52.48, -1.9, 'Europe/London'],
    ['Berlin', 52.52, 13.4, 'Europe/Berlin'],
    ['Oslo', 59.91, 10.75, 'Europe/Oslo'],
    ['Punta Arenas', -53.16, -70.91, 'America/Punta_Arenas'],
  ])('%s', (label, lat, lng, zone) => {
    const wrong: string[] = [];
    for (const method of METHODS) {
      const settings = settingsWith({}, { location: { label, lat, lng, zone }, method });
      let day = dayEvents('2026-01-01', toCalcSettings(settings));
      for (let count = 1; count <= 365; count += 1) {
        const { date, sunrise, maghrib } = day;
        const usual = { fajr: minutesAfter(sunrise, -60), isha: minutesAfter(maghrib, 90) };
        const rules = {
          fajr: at(zoneMinutesAt(usual.fajr, zone)),
          isha: at(zoneMinutesAt(usual.isha, zone)),
        };
        const following = { ...settings, masjid: masjidOf({ iqamah: rules }) };
        for (const prayer of ['fajr', 'isha'] as const) {
          const shown = iqamahOf(prayer, day[prayer], following)?.at;
          if (Number(shown) !== Number(usual[prayer])) wrong.push(`${method} ${date} ${prayer}`);
        }
        const next = dayEvents(addDays('2026-01-01', count), toCalcSettings(settings));
        for (const time of [...FARD, 'sunrise'] as const) {
          const moved = (Number(next[time]) - Number(day[time])) / 60_000 - 1440;
          if (Math.abs(moved) > 10) wrong.push(`${method} ${date} ${time} jumps by ${moved} minutes`);
        }
        day = next;
      }
    }
    expect(wrong).toEqual([]);
  });
});
