import { afterEach, describe, expect, test, vi } from 'vitest';
import { movePhoneTo } from '@/core/test-setup';
import { dayEvents } from './day';
import {
  daysBetween,
  fastReason,
  hijriDisplayDate,
  hijriMonth,
  hijriOf,
  hijriParts,
  localDay,
  placeDay,
  ramadanDay,
  sameDay,
  upcomingEvents,
} from './hijri';
import { perPrayer } from './terms';

const day = (date: string) => new Date(`${date}T12:00`);
const shown = (date: Date) => [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-');
const hijri = (text: string) => {
  const [year, month, day] = text.split('-').map(Number);
  return { day, month, year };
};

describe('the calendar', () => {
  test.each([
    ['2024-03-11', '1445-9-1'],
    ['2024-07-07', '1446-1-1'],
    ['2025-03-01', '1446-9-1'],
    ['2026-02-18', '1447-9-1'],
    ['2026-03-20', '1447-10-1'],
    ['2026-05-27', '1447-12-10'],
    ['2026-06-16', '1448-1-1'],
  ])('agrees with the published one: %s is %s', (date, expected) => {
    expect(hijriParts(day(date))).toEqual(hijri(expected));
    expect(hijriParts(new Date(`${date}T00:00`))).toEqual(hijri(expected));
    expect(hijriParts(new Date(`${date}T23:59`))).toEqual(hijri(expected));
  });

  test('every day of forty years follows the one before', () => {
    const wrong: string[] = [];
    let last = hijriParts(day('2000-01-01'));
    for (let count = 1; count <= 40 * 365; count += 1) {
      const date = localDay(day('2000-01-01'), count);
      const next = hijriParts(date);
      const goesOn = next.day === last.day + 1 && next.month === last.month && next.year === last.year;
      const begins = next.day === 1 && last.day >= 29 && next.month === (last.month % 12) + 1;
      if (!goesOn && !(begins && next.year === last.year + (next.month === 1 ? 1 : 0)))
        wrong.push(shown(date));
      last = next;
    }
    expect(wrong).toEqual([]);
  });

  describe('on a platform without it', () => {
    afterEach(() => {
      vi.restoreAllMocks();
      vi.resetModules(); // what was read of the other calendar is forgotten
    });
    const RealFormat = Intl.DateTimeFormat;

    test.each(['refuses it', 'quietly gives Gregorian dates'])('that %s, arithmetic serves', async (what) => {
      vi.resetModules();
      vi.spyOn(Intl, 'DateTimeFormat').mockImplementation(function build() {
        if (what === 'refuses it') throw new RangeError('no such calendar');
        return new RealFormat('en', { timeZone: 'UTC' });
      });
      const { hijriParts } = await import('./hijri');
      expect(hijriParts(day('2024-03-11'))).toEqual(hijri('1445-9-1'));
      expect(hijriParts(day('2025-06-27'))).toEqual(hijri('1447-1-1'));
      expect(hijriParts(day('2000-01-01'))).toEqual(hijri('1420-9-24'));

      const civil = new RealFormat('en-u-ca-islamic-civil', { timeZone: 'UTC' });
      for (let count = 0; count < 31 * 355; count += 1) {
        const { day, month, year } = hijriParts(localDay(new Date(2020, 0, 1), count));
        const expected = civil.format(Date.UTC(2020, 0, 1 + count));
        if (`${month}/${day}/${year} AH` !== expected) expect(`${month}/${day}/${year} AH`).toBe(expected);
      }
    });
  });

  test('an adjustment of +1 makes the month begin a day earlier', () => {
    expect(hijriOf(day('2026-02-17'), 1)).toEqual(hijri('1447-9-1'));
    expect(ramadanDay(day('2026-02-18'))).toBe(1);
    expect(ramadanDay(day('2026-02-18'), -1)).toBeNull();
    expect(hijriOf(day('2026-02-18'), -1)).toEqual(hijri('1447-8-29'));
  });

  test.each([
    [0, 0, '2026-02-18', 30, '1447-9'],
    [1, 0, '2026-03-20', 29, '1447-10'],
    [-1, 0, '2026-01-20', 29, '1447-8'],
    [4, 0, '2026-06-16', 29, '1448-1'],
    [0, -1, '2026-02-19', 30, '1447-9'],
  ])('the month %i away, adjusted by %i, is whole', (offset, adjust, first, length, month) => {
    const grid = hijriMonth(day('2026-03-19'), offset, adjust);
    expect(`${grid.year}-${grid.month}`).toBe(month);
    expect(grid.days[0].date).toEqual(day(first));
    expect(grid.days.map(({ hijri }) => hijri.day)).toEqual(Array.from({ length }, (_, at) => at + 1));
    expect(grid.days.filter(({ isToday }) => isToday)).toHaveLength(offset === 0 ? 1 : 0);
  });
});

describe('coming days', () => {
  const list = (date: string, adjust = 0, days = 60, most = 4) =>
    upcomingEvents(day(date), adjust, days, most).map(
      ({ id, date, inDays }) => `${id} ${shown(date)} ${inDays}`,
    );

  test('come in their order, as many as are asked for', () => {
    expect(list('2026-02-18')).toEqual([
      'ramadan 2026-2-18 0',
      'jumuah 2026-2-20 2',
      'eidFitr 2026-3-20 30',
      'whiteDays 2026-4-1 42',
    ]);
    expect(list('2026-05-18', 0, 30, 9)).toEqual([
      'dhulHijjah 2026-5-18 0',
      'jumuah 2026-5-22 4',
      'arafah 2026-5-26 8',
      'eidAdha 2026-5-27 9',
      'newYear 2026-6-16 29',
    ]);
    expect(list('2026-02-16', 1, 2)).toEqual(['ramadan 2026-2-17 1']);
  });

  test('white days are shown while they are under way', () => {
    const [first] = upcomingEvents(day('2026-04-02'));
    expect(first).toEqual({
      id: 'whiteDays',
      date: day('2026-04-01'),
      end: day('2026-04-03'),
      hijri: hijri('1447-10-13'),
      inDays: 0,
      underway: true,
    });
    expect(list('2026-03-03', 0, 2)).toEqual([]); // 14 Ramadan
  });
});

test.each([
  ['2026-05-26', 'arafah', 'arafah'],
  ['2026-05-27', null, null],
  ['2026-05-30', null, null], // 13 Dhu al-Hijjah
  ['2026-05-31', 'whiteDays', 'whiteDays'],
  ['2026-06-24', 'tasua', 'tasua'],
  ['2026-06-25', 'ashura', 'ashura'], // a Thursday
  ['2026-02-23', null, null], // a Monday of Ramadan
  ['2026-03-20', null, null], // Eid
  ['2026-03-23', 'monday', null],
  ['2026-03-26', 'thursday', null],
  ['2026-03-27', null, null],
])('fasting on %s: %s, and of the special days %s', (date, all, special) => {
  expect(fastReason(day(date), 0, 'all')).toBe(all);
  expect(fastReason(day(date), 0, 'special')).toBe(special);
  expect(fastReason(day(date), 0, 'off')).toBeNull();
});

describe("the place's day", () => {
  afterEach(() => movePhoneTo('UTC'));

  const apia = {
    location: { lat: -13.83, lng: -171.77, zone: 'Pacific/Apia' },
    method: 'mwl' as const,
    school: 'shafii' as const,
    adjustments: perPrayer(() => 0),
    hijriAtMaghrib: true,
  };

  test('is kept where the phone shows another date, and turns at maghrib', () => {
    movePhoneTo('America/New_York');
    const noon = new Date('2026-02-17T23:30Z'); // the 18th in Samoa, the 17th in New York
    expect(placeDay(noon, 'Pacific/Apia')).toEqual(day('2026-02-18'));
    expect(placeDay(noon, 'America/Chicago')).toBe(noon);

    const { maghrib } = dayEvents('2026-02-18', apia);
    const before = new Date(Number(maghrib) - 1);
    expect(hijriOf(hijriDisplayDate(before, apia))).toEqual(hijri('1447-9-1'));
    expect(hijriOf(hijriDisplayDate(maghrib, apia))).toEqual(hijri('1447-9-2'));
    expect(hijriOf(hijriDisplayDate(maghrib, { ...apia, hijriAtMaghrib: false }))).toEqual(hijri('1447-9-1'));
    const pole = { ...apia, location: { lat: 90, lng: 0, zone: 'Pacific/Apia' } };
    expect(hijriOf(hijriDisplayDate(maghrib, pole))).toEqual(hijri('1447-9-1'));
  });

  test('days are counted over a change of clocks', () => {
    movePhoneTo('Europe/London');
    expect(daysBetween(new Date(2026, 2, 28, 23, 59), new Date(2026, 2, 30, 0, 1))).toBe(2);
    expect(daysBetween(new Date(2026, 9, 26), new Date(2026, 9, 24, 12))).toBe(-2);
    expect(sameDay(new Date(2026, 2, 29), new Date(2026, 2, 29, 23))).toBe(true);
  });
});
