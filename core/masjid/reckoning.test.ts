import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf, masjidToday } from '@/core/document/masjid';
import { addDays, type CivilDate, toLocalDate } from '@/core/prayer/civil-date';
import { type HijriDate, hijriOf } from '@/core/prayer/hijri';
import { reckoningOf } from './reckoning';

const announcing = (occasion: 'fitr' | 'adha', year: number, day: CivilDate) =>
  masjidOf({ eid: { announced: { occasion, year, day } } });
const hijri = (date: CivilDate, settings: Settings) => hijriOf(toLocalDate(date), reckoningOf(settings));

/** The first Eid of an occasion from a date on, by the calendar. */
function calendarEid(occasion: 'fitr' | 'adha', from: CivilDate): CivilDate {
  const [month, day] = occasion === 'fitr' ? [10, 1] : [12, 10];
  for (let date = from; ; date = addDays(date, 1)) {
    const found = hijriOf(toLocalDate(date));
    if (found.month === month && found.day === day) return date;
  }
}

const isNextDay = (day: HijriDate, before: HijriDate) =>
  day.month === before.month
    ? day.day === before.day + 1 && day.day <= 30
    : day.day === 1 && before.day >= 29 && day.month === (before.month % 12) + 1;

test.each(['fitr', 'adha'] as const)(
  'wherever Eid al-%s is announced, days follow each other',
  (occasion) => {
    for (let year = 2020; year < 2050; year += 1) {
      const expected = calendarEid(occasion, `${year}-01-01`);
      const hijriYear = hijriOf(toLocalDate(expected)).year;
      for (const apart of [-3, -2, -1, 0, 1, 2, 3]) {
        const eid = addDays(expected, apart);
        const settings = { ...defaultSettings(), masjid: announcing(occasion, hijriYear, eid) };
        const [month, day] = occasion === 'fitr' ? [10, 1] : [12, 10];
        expect(hijri(eid, settings)).toEqual({ day, month, year: hijriYear });
        let before = hijri(addDays(eid, -300), settings);
        for (let days = -299; days < 300; days += 1) {
          const date = addDays(eid, days);
          const today = hijri(date, settings);
          if (!isNextDay(today, before)) throw new Error(`${date}: ${JSON.stringify([before, today])}`);
          before = today;
        }
      }
    }
  },
);

test('a masjid followed for one day decides on that day alone', () => {
  const guest = { id: 'm2', name: 'Far', lat: 52, lng: 0, until: '2026-03-19' };
  const settings = (masjid: object | null) => ({
    ...defaultSettings(),
    masjidToday: masjidToday({ ...guest, masjid }),
  });
  const early = settings(announcing('fitr', 1447, '2026-03-19'));
  expect([hijri('2026-03-18', early), hijri('2026-03-19', early), hijri('2026-03-20', early)]).toEqual([
    { day: 29, month: 9, year: 1447 },
    { day: 1, month: 10, year: 1447 },
    { day: 1, month: 10, year: 1447 },
  ]);
  const own = {
    ...settings(announcing('fitr', 1447, '2026-03-20')),
    masjid: announcing('fitr', 1447, '2026-03-19'),
  };
  expect(hijri('2026-03-19', own)).toEqual({ day: 30, month: 9, year: 1447 });
  expect(hijri('2026-03-20', own)).toEqual({ day: 2, month: 10, year: 1447 });
});

test('a masjid followed for one day that has announced no Eid moves no day', () => {
  const guest = { id: 'm2', name: 'At work', lat: 52, lng: 0, until: '2026-03-20' };
  for (const masjid of [null, {}]) {
    const settings = {
      ...defaultSettings(),
      masjid: announcing('fitr', 1447, '2026-03-21'),
      masjidToday: masjidToday({ ...guest, masjid }),
    };
    expect(hijri('2026-03-20', settings)).toEqual({ day: 30, month: 9, year: 1447 });
    expect(hijri('2026-03-21', settings)).toEqual({ day: 1, month: 10, year: 1447 });
  }
});

test.each([
  ['in the masjid’s time zone', 'America/Chicago', 'America/Chicago', { day: 1, month: 10 }],
  ['in another one', 'America/Chicago', 'Europe/Istanbul', { day: 2, month: 10 }],
  ['while the masjid’s isn’t known', undefined, 'Europe/Istanbul', { day: 2, month: 10 }],
])('a traveller keeps the announced Eid only %s', (_, masjidZone, zone, expected) => {
  const place = { id: 'm1', name: 'Noor', lat: 41.9, lng: -87.6 };
  const eid = { announced: { occasion: 'fitr', year: 1447, day: '2026-03-21' } };
  const settings = {
    ...defaultSettings(),
    followLocation: true,
    location: { label: 'Away', lat: 35, lng: -101, zone },
    masjid: masjidOf({ place, eid, zone: masjidZone }),
  };
  expect(hijri('2026-03-21', settings)).toMatchObject(expected);
});
