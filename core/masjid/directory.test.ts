import { describe, expect, test, vi } from 'vitest';
import {
  duplicateMasjids,
  type MasjidPack,
  masjidById,
  nearestMasjids,
  parseMasjidPack,
  prepareMasjidSearch,
  readMasjid,
  searchMasjids,
} from './directory';
import { masjidFiltersOffered, nearMasjidList } from './near-list';

type Fields = Partial<Record<number, unknown>>;
const row = (id: string, name: string, lat: unknown, fields: Fields = {}) =>
  Object.assign([id, name, lat, 0, 'Leeds', 'England', 'GB', `${id}.example`, '', [], 1, null], fields);
const packOf = (...masjids: unknown[]) =>
  parseMasjidPack({ version: 1, generatedAt: '2026-01-15', masjids }) as MasjidPack;

/** Degrees of latitude, by kilometres from the point 0, 0. */
const north = (km: number) => (km / 6371.0088) * (180 / Math.PI);
const origin = { lat: 0, lng: 0 };

test.each([
  [null],
  [[]],
  [{ version: 2, masjids: [] }],
  [{ version: 1, masjids: {} }],
  [{ version: 1, masjids: [null] }],
])('%j is no directory', (json) => expect(parseMasjidPack(json)).toBeNull());

test('a search finds the same after a long directory was prepared for it', async () => {
  const rows = Array.from({ length: 2500 }, (_, at) => row(`m${at}`, `Nūr ${at}`, at / 50));
  const find = (pack: MasjidPack) => searchMasjids(pack, 'nur 24', origin, { limit: 200 });
  const pack = packOf(...rows);
  const rest = vi.fn(async () => {});
  await prepareMasjidSearch(pack, rest);
  expect(rest).toHaveBeenCalledTimes(2);
  expect(find(pack)[0].masjid.name).toBe('Nūr 24');
  expect(find(pack)).toEqual(find(packOf(...rows)));
});

test('a damaged row keeps its valid fields, and one without an id or name is left out', () => {
  const pack = packOf(
    row('a', 'Masjid An-Noor', 1, {
      7: 'javascript:alert(1)//x.example',
      9: [780, 1440, -5, '810', 810],
      12: 'bohra',
      13: 'musalla',
      14: 'Europe/London',
    }),
    row('b', 'No place', 1, { 3: 'far', 7: '', 10: true, 12: 'other', 13: 'shop', 14: 'drop table' }),
    row('c', 'Short', 1).slice(0, 10),
    [1, 'No id', ...Array(12).fill(null)],
    'masjid',
    null,
  );
  expect(pack.rows.map(readMasjid)).toEqual([
    {
      id: 'a',
      name: 'Masjid An-Noor',
      lat: 1,
      lng: 0,
      city: 'Leeds',
      region: 'England',
      country: 'GB',
      website: null,
      facilities: '',
      jumuah: [780, 810],
      timetable: true,
      tradition: 'bohra',
      place: 'musalla',
      zone: 'Europe/London',
    },
    expect.objectContaining({
      lat: null,
      lng: null,
      website: null,
      timetable: false,
      tradition: null,
      place: null,
      zone: '',
    }),
  ]);
  expect(masjidById(pack, 'b')?.name).toBe('No place');
  expect(masjidById(pack, 'c')).toBeNull();
});

test('the nearest come first, up to a distance, and equals in the order of the list', () => {
  const pack = packOf(
    row('far', 'Far', north(100.01)),
    row('edge', 'Edge', north(99.999)),
    row('z', 'Zubair', north(5)),
    row('a', 'Abu Bakr', north(-5)),
    row('next', 'Next door', north(0.29)),
    row('lost', 'Lost', null),
  );
  const ids = (limit: number) =>
    nearestMasjids(pack, origin, { limit, maxKm: 100 }).map(({ masjid }) => masjid.id);
  expect(ids(20)).toEqual(['next', 'z', 'a', 'edge']);
  expect(ids(2)).toEqual(['next', 'z']);
  expect(duplicateMasjids(pack, origin).map(({ masjid }) => masjid.id)).toEqual(['next']);
});

describe('the list of the screen', () => {
  const pack = packOf(
    row('noor', 'Masjid Al-Nūr', north(20), { 8: 'se' }),
    row('huda', 'Al-Huda', north(1), { 4: 'Bradford', 8: 'r' }),
    row('ali', 'Masjid Imam Ali', north(30), { 12: 'shia' }),
    row('lost', 'Alif Masjid', null),
    row('arabic', 'مسجد النور', north(2)),
  );
  const list = (wish: Partial<Parameters<typeof nearMasjidList>[1]> = {}) =>
    nearMasjidList(pack, { query: '', origin, on: [], skip: () => false, shiaMethod: false, ...wish })
      .map(({ masjid }) => masjid.id)
      .join(' ');

  test.each([
    ['around', {}, 'huda arabic noor'],
    ['from nowhere', { origin: null }, ''],
    ['for those who pray by Shia times', { shiaMethod: true }, 'ali huda arabic noor'],
    ['with an accent left out', { query: 'NUR' }, 'noor'],
    ['by a part of each word', { query: 'al mas' }, 'noor lost'],
    ['by its city', { query: 'brad' }, 'huda'],
    ['by name, from nowhere', { query: 'al', origin: null }, 'huda lost noor'],
    ['by blanks alone', { query: '  ' }, 'huda arabic noor'],
    ['by Arabic letters, which the search does not know', { query: 'النور' }, ''],
    ['with a way in for wheelchairs', { on: ['wheelchair'] }, 'huda noor'],
    ['with both', { on: ['wheelchair', 'sisters'] }, 'noor'],
    ['without those already followed', { skip: ({ id }) => id === 'huda' }, 'arabic noor'],
  ] satisfies [string, Parameters<typeof list>[0], string][])('masjids %s', (_, wish, expected) =>
    expect(list(wish)).toBe(expected),
  );

  test('a filter is offered only if it matches a masjid', () => {
    expect(masjidFiltersOffered(pack)).toEqual(['sisters', 'wheelchair']);
    expect(masjidFiltersOffered(packOf(row('a', 'A', 1, { 8: 'e' })))).toEqual(['wheelchair']);
  });
});
