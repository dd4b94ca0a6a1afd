import * as v from 'valibot';
import { expect, test } from 'vitest';
import { FARD } from '@/core/prayer/terms';
import {
  ayahRecord,
  bookmarksSchema,
  notesSchema,
  plansSchema,
  playlistsSchema,
  readingsSchema,
  yearlyOptInSchema,
} from './reading';

test('a mark stands at an ayah that exists; a reading is mended to the nearest one', () => {
  const read = (surah: unknown, ayah: unknown) => {
    const place = { surah, ayah };
    const [reading] = v.parse(readingsSchema, [{ id: 'a', name: 'a', ...place }]);
    return [v.is(ayahRecord({}), place), reading !== undefined && `${reading.surah}:${reading.ayah}`];
  };
  expect(read(2, 286)).toEqual([true, '2:286']);
  expect(read(18, 219)).toEqual([false, '18:110']);
  expect(read(2, 0)).toEqual([false, '2:1']);
  expect(read(115, 1)).toEqual([false, '114:1']);
  for (const [surah, ayah] of [
    [2, 1.5],
    ['2', 1],
  ])
    expect(read(surah, ayah)).toEqual([false, false]);
});

test('bookmarks are told apart by their page or their ayah', () => {
  const at = (ayah: number, page?: number) => ({ surah: 2, ayah, at: 5, page });
  const kept = v.parse(bookmarksSchema, [
    at(1, 2),
    at(2, 2),
    at(1),
    at(1, 603.6),
    { ...at(1, 604.4), at: -1 },
    at(7, 604.4),
  ]);
  expect(kept).toEqual([at(1, 2), at(1), at(1, 604), at(7)]);

  const many = Array.from({ length: 130 }, (_, n) => at(n + 1));
  expect(v.parse(bookmarksSchema, many)).toEqual(many.slice(-100));
});

test('the first four readings with a name are kept, each with a colour', () => {
  const reading = (id: string, name: unknown = id) => ({ id, name, color: 'pink', surah: 1, ayah: 1 });
  const stored = [
    reading('a'),
    reading('b', '  '),
    reading('a', 'twin'),
    reading('b!'),
    'c d e f'.split(' ').map((id) => reading(id)),
  ].flat();
  const kept = v.parse(readingsSchema, stored);
  expect(kept.map(({ id, color }) => `${id} ${color}`)).toEqual(['a gold', 'c aqua', 'd green', 'e rose']);
});

test('a playlist loses the parts and the voice that are wrong, not itself', () => {
  const part = { surah: 1, from: 2, to: 7 };
  const items = [
    part,
    { ...part, from: 8 },
    { ...part, to: 1 },
    { surah: '1', from: 1, to: 1 },
    null,
    { ...part, more: 1 },
  ];
  expect(
    v.parse(playlistsSchema, [
      { id: 'a', name: ` ${'n'.repeat(50)}`, items, voice: 'silent' },
      { id: 'b', name: 'Empty', items: 5, voice: 'both' },
      { id: 'a', name: 'Twin' },
    ]),
  ).toStrictEqual([
    { id: 'a', name: 'n'.repeat(40), items: [part, part] },
    { id: 'b', name: 'Empty', items: [], voice: 'both' },
  ]);
});

test('notes stand on ayahs that exist; of too many the newest are kept', () => {
  const stored = { '002:005': ' five ', '115:1': 'a', '2:0': 'a', '1:8': 'a', '2:6': ' ', '2:7': 7, x: 'a' };
  expect(v.parse(notesSchema, stored)).toEqual({ '2:5': 'five' });
  expect(v.parse(notesSchema, ['a'])).toEqual({});

  const many = Array.from({ length: 510 }, (_, n) => [`${2 + (n % 3)}:${1 + Math.floor(n / 3)}`, 'a']);
  expect(Object.keys(v.parse(notesSchema, Object.fromEntries(many)))).toEqual(
    many.slice(10).map(([key]) => key),
  );
});

const paced = { reading: 'r1', goal: 'year', days: 365, startDay: 20_000, startIdx: 0, pos: 6236 };
const own = { reading: 'r1', kind: 'own', startDay: 20_000, startIdx: 0, pos: 0 };
const plan = (stored: object) => v.parse(plansSchema, [stored])[0];

test.each([
  ['half a day', { ...paced, days: 30.5 }],
  ['a start past the last ayah', { ...paced, startIdx: 6236 }],
  ['no kind of plan', { ...paced, kind: null }],
  ['no position', { ...own, pos: null }],
])('a plan with %s is dropped', (_, stored) => {
  expect(plan(stored)).toBeUndefined();
});

test('a plan mends what it can', () => {
  const today = { day: 20_001, from: 5, to: 4, pages: 2 };
  expect(plan({ ...paced, after: ['isha', 'noon', 'fajr'], hist: [5, 3, 5, 2.5], today })).toEqual({
    ...paced,
    kind: 'paced',
    remind: true,
    after: ['fajr', 'isha'],
    hist: [3, 5],
    today: null,
  });
  expect(plan({ ...paced, after: ['noon'] })).toMatchObject({ after: [...FARD] });

  const entry = { day: 20_001, at: 'night', from: 0, to: 4, ts: 5 };
  const log = [entry, { ...entry, to: -1 }, { ...entry, at: 'noon' }, { ...entry, ts: null }];
  expect(plan({ ...own, when: 'qiyam', log })).toEqual({
    ...own,
    when: 'qiyam',
    remind: true,
    log: [entry, { ...entry, ts: 0 }],
  });
  expect(plan({ ...own, when: 'noon' })).toMatchObject({ when: 'any', remind: false });
});

test.each([
  [{ optIn: true }, { optIn: false, askedYear: null }],
  [
    { optIn: true, askedYear: 1599.6 },
    { optIn: true, askedYear: 1600 },
  ],
  [
    { optIn: true, askedYear: 1600.2 },
    { optIn: false, askedYear: null },
  ],
  [7, { optIn: false, askedYear: null }],
])('a yearly answer of %o', (stored, kept) => {
  expect(v.parse(yearlyOptInSchema, stored)).toEqual(kept);
});
