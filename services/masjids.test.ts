// @vitest-environment node
import { readFileSync } from 'node:fs';
import { afterAll, afterEach, beforeAll, describe, expect, test } from 'vitest';
import { dayPages } from '@/core/home/day-pages';
import { applyMasjidRecord } from '@/core/masjid/apply';
import { parseMasjidPack, pointOf, readMasjid } from '@/core/masjid/directory';
import {
  directoryChoice,
  timesOf,
  withDefaultRead,
  withDirectoryToday,
  withLinkedDefault,
  withTodayRead,
} from '@/core/masjid/follow';
import { iqamahEvents, iqamahOutside } from '@/core/masjid/iqamah';
import { iqamahCells } from '@/core/masjid/iqamah-cells';
import { masjidRecordHasTimes, parseMasjidRecord } from '@/core/masjid/record';
import { ownLead } from '@/core/masjid/row-lead';
import { inLondon, listed } from '@/core/masjid/sample';
import { withDirectoryDefault } from '@/core/masjid/saved';
import { zoneInstant } from '@/core/prayer/civil-date';
import { FARD } from '@/core/prayer/terms';
import { movePhoneTo } from '@/core/test-setup';
import { minutesLabel } from '@/core/text/date-forms';
import { createI18n } from '@/core/text/i18n';
import { type Server, startServer } from './server';

let server: Server;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

const ask = async (path: string, request?: RequestInit) => {
  const answer = await fetch(server.address + path, request);
  return { status: answer.status, body: await answer.json() };
};
const lookup = (site: string, day = '2026-03-03') =>
  ask(`/v1/masjid?url=${encodeURIComponent(site)}&day=${day}`).then(({ body }) => body);

const text = readFileSync('data/built/packs/masjids/v1/index.json', 'utf8');
const masjids = parseMasjidPack(JSON.parse(text))?.rows.map(readMasjid) ?? [];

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

describe.each([
  ['London', 51.51, -0.13, 'Europe/London'],
  ['Istanbul', 41.01, 28.98, 'Europe/Istanbul'],
])('on a phone in %s', (label, lat, lng, phone) => {
  const now = new Date('2026-03-03T09:00:00Z'); // the same date in all these cities
  const date = '2026-03-03';
  const i18n = createI18n('en-GB', undefined, { clock: '24' });
  const place = inLondon({ location: { label, lat, lng, zone: phone }, method: 'mwl', school: 'shafii' });
  afterEach(() => movePhoneTo('UTC'));

  test.each([
    ['Istanbul', 'Europe/Istanbul'],
    ['Karachi', 'Asia/Karachi'],
    ['Chicago', 'America/Chicago'],
  ])('each time of the masjids in %s is the service’s own', async (city, zone) => {
    movePhoneTo(phone);
    const away = zone === phone ? '' : `${city} time`;
    for (const entry of masjids.filter((masjid) => masjid.city === city && masjid.timetable)) {
      const record = parseMasjidRecord(await lookup(entry.website ?? '', date)) ?? expect.fail(entry.name);
      const read = { url: entry.website ?? '', record };
      const minutes = FARD.map((prayer) => {
        const { mode, minutes = 0 } = record.iqamah[prayer] ?? {};
        return minutes + (mode === 'after' ? (record.adhan?.[0][prayer] ?? Number.NaN) : 0);
      });
      const clocks = minutes.map((minute) => minutesLabel(i18n, minute));

      const seen = iqamahCells(place, timesOf(entry, read, place), now, i18n);
      expect(seen?.map(({ iqamah }) => iqamah)).toEqual(clocks);

      const chosen = withDirectoryDefault(place, directoryChoice(entry), now);
      const following = {
        chosen: withDefaultRead(chosen, `id:${entry.id}`, read, now),
        linked: withLinkedDefault(place, read, now),
        today: withTodayRead(withDirectoryToday(place, entry, now), entry, read),
      };
      for (const [how, settings] of Object.entries(following)) {
        const day = iqamahEvents(zoneInstant(date, 0, zone), zoneInstant(date, 1439, zone), settings);
        const stands = minutes.map((minute) => zoneInstant(date, minute, zone));
        expect([how, day.map(({ at }) => at)]).toEqual([how, stands]);
        const { pages, masjid } = dayPages(now, settings, i18n);
        const rows = pages[0].rows.filter(({ fard }) => fard);
        expect([how, rows.map(({ iqamah }) => iqamah)]).toEqual([how, clocks]);
        expect(masjid.clock).toBe(away && `iqamah in ${away}`);
      }
      const next = minutes.findIndex((minute) => zoneInstant(date, minute, zone) >= now);
      const { masjid, friday } = following.linked;
      expect(ownLead(place, { masjid, friday }, now, i18n)).toBe(
        `${i18n.prayer(FARD[next])} iqamah ${[clocks[next], away].filter(Boolean).join(' ')}`,
      );
    }
  });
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
