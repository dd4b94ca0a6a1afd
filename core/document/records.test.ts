import { describe, expect, test } from 'vitest';
import { memoryStorage } from '@/core/stored/in-memory';
import {
  defaultDeviceRecords,
  defaultPersonRecords,
  migrateDeviceRecords,
  migratePersonRecords,
  pruneDeviceRecords,
  putAway,
  quietAt,
  tasbihFor,
  windowKeyAt,
} from './records';
import { PERSON_KEY } from './split-store';

const dates = (count: number) => Array.from({ length: count }, (_, n) => `2024-04-${String(n + 10)}`);

describe("a person's records", () => {
  test.each([[null], [[]], [7], ['text'], [{ fasts: [], shawwal: 1 }]])(
    'out of %j are the default ones',
    (stored) => {
      expect(migratePersonRecords(stored)).toEqual(defaultPersonRecords());
    },
  );

  test('lose only what is damaged', () => {
    const stored = {
      v: 1.5,
      fasts: {
        keptForLater: ['2024-03-12', '2024-13-01', '2024-02-31', '2024-03-12'],
        daysOffSince: '12 March',
      },
      shawwal: { year: 1445, days: dates(8) },
      companion: { firstSeen: '2024-03-01', eidSeen: [...Array(12).keys()].map((n) => 1460 - n) },
    };
    expect(migratePersonRecords(stored)).toEqual({
      v: 1,
      fasts: { keptForLater: ['2024-02-31', '2024-03-12'], daysOffSince: null, madeUp: [] },
      shawwal: { year: 1445, days: dates(6) },
      companion: { firstSeen: '2024-03-01', eidSeen: [...Array(10).keys()].map((n) => 1451 + n) },
    });
    expect(migratePersonRecords({ shawwal: { year: 1399, days: dates(3) } }).shawwal.days).toEqual([]);
  });

  test('keep through a load and a save what a newer version wrote', () => {
    const newer = { ...defaultPersonRecords(), v: 3, zakat: { paid: true } };
    const stored = { ...newer, fasts: { ...newer.fasts, kaffarah: ['2024-03-12'] } };
    const texts = new Map([[PERSON_KEY, JSON.stringify(stored)]]);
    expect(memoryStorage(texts)(PERSON_KEY).update((now) => ({ ...now }))).toBe(true);
    expect(JSON.parse(texts.get(PERSON_KEY) ?? '')).toEqual(stored);
  });
});

describe("a device's records", () => {
  const window = '2024-03-12:fajr';

  test('lose only what is damaged', () => {
    const kinds = [['bad', 'noon'], ...Array.from({ length: 19 }, (_, n) => [`kind${n}`, window])];
    const records = migrateDeviceRecords({
      todaySound: 'silent',
      future: 1,
      tasbih: { window, counts: [40, -3, 12.9] },
      notNow: Object.fromEntries(kinds),
      stillHereKept: 'x'.repeat(121),
      placeZone: '',
      timesMovedAsked: 'yes',
    });
    const { notNow, ...others } = records;
    expect(others).toEqual({
      ...defaultDeviceRecords(),
      notNow: undefined,
      future: 1,
      tasbih: { window, counts: [33, 0, 12] },
    });
    expect(Object.keys(notNow)).toHaveLength(15);
    expect(migrateDeviceRecords({ tasbih: { window, counts: [1, 2] } }).tasbih).toBeNull();
  });

  test.each([
    ['twoHours', 7_260_000, true],
    ['twoHours', 7_260_001, false],
    ['next', 93_600_000, true],
    ['next', 0, false],
    ['forever', 1, false],
  ])('a quiet stretch "%s" of %i ms is kept: %s', (span, length, kept) => {
    const quiet = { span, setAt: 1000, until: 1000 + length };
    expect(migrateDeviceRecords({ quiet }).quiet).toEqual(kept ? quiet : null);
  });

  test('a quiet stretch holds to its last moment, and is then dropped', () => {
    const device = migrateDeviceRecords({ quiet: { span: 'next', setAt: 1000, until: 2000 } });
    expect([1000, 1001, 2000, 2001].map((at) => quietAt(device, at))).toEqual([false, true, true, false]);
    expect(pruneDeviceRecords(device, 2000)).toBe(device);
    expect(pruneDeviceRecords(device, 2001).quiet).toBeNull();
  });

  test('counts and put-away invitations end with their prayer window, told by the clock of the place', () => {
    const previous = { prayer: 'fajr', start: new Date('2024-03-11T20:00:00Z') } as const;
    expect(windowKeyAt({ previous }, 'Asia/Karachi')).toBe(window);
    const device = migrateDeviceRecords({ tasbih: { window, counts: [33, 5, 0] }, notNow: { kahf: window } });
    expect(tasbihFor(device, window)).toEqual([33, 5, 0]);
    expect(tasbihFor(device, '2024-03-12:dhuhr')).toEqual([0, 0, 0]);
    expect([putAway(device, 'kahf', window), putAway(device, 'kahf', '2024-03-12:dhuhr')]).toEqual([
      true,
      false,
    ]);
  });
});
