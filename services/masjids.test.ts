// @vitest-environment node
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { applyMasjidRecord } from '@/core/masjid/apply';
import { parseMasjidPack, pointOf } from '@/core/masjid/directory';
import { iqamahEvents, iqamahOutside } from '@/core/masjid/iqamah';
import { masjidRecordHasTimes, parseMasjidRecord } from '@/core/masjid/record';
import { inLondon, listed } from '@/core/masjid/sample';
import { type House, openHouse } from './server';

let house: House;
beforeAll(async () => {
  house = await openHouse();
});
afterAll(() => house.close());

const ask = async (path: string, request?: RequestInit) => {
  const answer = await fetch(house.address + path, request);
  return { status: answer.status, body: await answer.json() };
};
const lookup = (site: string, day = '2026-03-03') =>
  ask(`/v1/masjid?url=${encodeURIComponent(site)}&day=${day}`).then(({ body }) => body);

const masjids =
  parseMasjidPack(JSON.parse(readFileSync('data/built/packs/masjids/v1/index.json', 'utf8')))?.masjids ?? [];

test('every readable site of a city has a timetable that can be prayed by', async () => {
  const near = masjids.filter(
    ({ city, country, timetable, lat }) => `${city} ${country}` === 'London GB' && timetable && lat !== null,
  );
  expect(near.length).toBeGreaterThan(3);
  const now = new Date('2026-03-03T04:00:00Z');
  for (const masjid of near) {
    const record = parseMasjidRecord(await lookup(`${masjid.website}/`)) ?? expect.fail(masjid.name);
    expect(masjidRecordHasTimes(record)).toBe(true);
    const location = { ...inLondon().location, ...pointOf(masjid) };
    const settings = applyMasjidRecord(
      inLondon({ location, method: 'mwl', school: 'shafii' }),
      masjid.website ?? '',
      record,
    );
    expect(iqamahEvents(now, new Date('2026-03-03T23:00:00Z'), settings)).toHaveLength(5);
    for (const date of ['2026-03-03', '2026-04-20', '2026-06-01'])
      expect(iqamahOutside(settings, date)).toEqual([]);
  }
});

test('a site that cannot be read says why', async () => {
  const silent = masjids.find(({ website, timetable }) => website && !timetable);
  expect(await lookup(silent?.website ?? '')).toMatchObject({ error: 'unsupported' });
  expect(await lookup('https://localhost.example:22')).toMatchObject({ error: 'unreachable' });
  expect(await lookup('file:///etc/passwd')).toMatchObject({ error: 'bad-url' });
  expect(await lookup(listed('x').website ?? '', 'today')).toMatchObject({ error: 'bad-url' });
});

describe('a masjid that someone adds', () => {
  const sent = (fields: object = {}) => ({
    v: 1,
    id: '0123456789ab',
    device: 'a'.repeat(32),
    name: 'Corner musalla',
    address: 'High Street',
    ...fields,
  });
  const post = (body: unknown) => ask('/v1/submissions', { method: 'POST', body: JSON.stringify(body) });
  const put = (body: string, device = 'a'.repeat(32)) =>
    ask('/v1/submissions/0123456789ab/photo', { method: 'PUT', headers: { 'x-velmo-device': device }, body });

  test('is taken once, also when its phone sends it again', async () => {
    expect(await post(sent())).toEqual({ status: 201, body: { id: '0123456789ab' } });
    expect(await post(sent())).toEqual({ status: 200, body: { id: '0123456789ab' } });
    expect(await post(sent({ device: 'b'.repeat(32) }))).toEqual({ status: 409, body: { error: 'exists' } });
    expect((await post(sent({ name: '' }))).status).toBe(400);
    expect((await post(sent({ address: 'x'.repeat(20_000) }))).status).toBe(413);
  });

  test('takes one photo, of its own phone', async () => {
    expect((await put('photo', 'b'.repeat(32))).status).toBe(404);
    expect((await put('x'.repeat(1_500_001))).status).toBe(413);
    expect((await put('photo')).status).toBe(201);
    expect((await put('photo')).status).toBe(409);
  });

  test('is one of few from the same phone', async () => {
    const ids = Array.from({ length: 21 }, (_, n) => String(n).padStart(12, '0'));
    const answers = await Promise.all(ids.map((id) => post(sent({ id, device: 'c'.repeat(32) }))));
    expect(answers.filter(({ status }) => status === 429)).toHaveLength(1);
  });
});

test('an address is completed by its city', async () => {
  const { body } = await ask('/v1/suggest?q=12%20High%20Street,%20Leed');
  expect(body.suggestions[0]).toEqual({ label: '12 High Street, Leeds, England' });
});
