import { createPublicKey, generateKeyPairSync, type KeyObject, sign, verify } from 'node:crypto';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { memoryStorage } from '@/core/stored/in-memory';
import { type CatalogChannel, CatalogKeeper, type CatalogReason } from './catalog-keeper';
import { catalogSignatureDer } from './envelope';
import { contentList, resetContentList } from './list';

const HOUR = 3_600_000;
const pair = () => generateKeyPairSync('ec', { namedCurve: 'prime256v1' });
const [server, stranger] = [pair(), pair()];
const keyText = server.publicKey.export({ format: 'der', type: 'spki' }).toString('base64');

const reciter = (id: string, more = {}) => ({
  id,
  kind: 'recitation',
  voice: 'Sahl Marouni',
  language: 'ar',
  files: '{n}.mp3',
  bitrateKbps: 32,
  credit: 'Recitation',
  source: 'Tones',
  bundled: [],
  location: 'download',
  version: 1,
  downloadBytes: 300_000_000,
  leadMs: 0,
  ...more,
});

const catalog = (serial: number, ids: string[] = [], more = {}) => ({
  format: 1,
  serial,
  issued: '2026-03-01',
  packs: ids.map((id) => reciter(id)),
  layers: [],
  ...more,
});

function signed(content: object, { privateKey }: { privateKey: KeyObject } = server, keyId = 'c1') {
  const payload = JSON.stringify(content);
  const signature = sign('sha256', Buffer.from(payload), { key: privateKey, dsaEncoding: 'ieee-p1363' });
  return JSON.stringify({ keyId, signature: signature.toString('base64'), payload });
}

let now = 0;
let stored: Map<string, string>;
let served: string | null | Promise<string | null>;
let asked: string[];

/** The app as it is started on this phone. */
function started(channel: CatalogChannel = 'live') {
  resetContentList();
  const kept = memoryStorage(stored);
  const keeper = new CatalogKeeper(
    {
      getText: async (url) => {
        asked.push(url);
        return served;
      },
      verify: (payload, signature, key) => {
        const der = Buffer.from(catalogSignatureDer(signature) ?? '', 'base64');
        const spki = createPublicKey({ key: Buffer.from(key, 'base64'), format: 'der', type: 'spki' });
        return verify('sha256', Buffer.from(payload), spki, der);
      },
      kept: {
        live: { text: kept('velmo.catalog.live'), stamps: kept('velmo.catalog.live.stamps') },
        test: { text: kept('velmo.catalog.test'), stamps: kept('velmo.catalog.test.stamps') },
      },
      now: () => now,
      log: () => {},
    },
    {
      base: 'https://packs/',
      keys: { c1: keyText },
      abilities: { platform: 'phone', app: 1, needs: [] },
      channel,
    },
  );
  keeper.start();
  return keeper;
}

const added = () => contentList().added.map(({ id }) => id);

beforeEach(() => {
  now = Date.UTC(2026, 2, 3);
  stored = new Map();
  asked = [];
});
afterEach(resetContentList);

test('a reciter of the catalog is there at once, and after a start without a network', async () => {
  const keeper = started();
  served = signed({ ...catalog(7, ['marouni']), channel: 'live' });
  expect(await keeper.refresh('daily')).toBe('accepted');
  expect(asked).toEqual([`https://packs/catalog/v1/quran.json?t=${now / HOUR}`]);
  expect(added()).toEqual(['marouni']);
  expect(keeper.state()).toMatchObject({ serial: 7, issued: '2026-03-01', acceptedAt: now });

  served = null;
  started();
  expect(added()).toEqual(['marouni']);
});

const good = signed(catalog(8, ['marouni']));
test.each<[string, string | null, string]>([
  ['the very same', signed(catalog(7, ['held'])), 'unchanged'],
  ['an older one', signed(catalog(6, ['marouni'])), 'serial'],
  ['a foreign signature', signed(catalog(8, ['marouni']), stranger), 'signature'],
  ['one altered letter', good.replace('Sahl', 'Sahi'), 'signature'],
  ['an unknown key', signed(catalog(8, ['marouni']), server, 'c2'), 'key'],
  ['a key that every object has', signed(catalog(8, ['marouni']), server, 'constructor'), 'key'],
  ['a signature with a line break', good.replace('==', '==\\n'), 'envelope'],
  ['a page of the hotel', '<html>Log in</html>', 'envelope'],
  ['one that is only tried out', signed({ ...catalog(8), channel: 'test' }), 'channel'],
  ['another format', signed({ ...catalog(8), format: 2 }), 'format'],
  ['a broken outline', signed({ ...catalog(8), packs: {} }), 'shape'],
  ['nothing', null, 'unreachable'],
])('%s changes nothing', async (_, text, result) => {
  const keeper = started();
  served = signed(catalog(7, ['held']));
  await keeper.refresh('daily');
  const before = [contentList(), stored.get('velmo.catalog.live')];
  now += 24 * HOUR;
  served = text;
  expect(await keeper.refresh('daily')).toBe(result);
  expect([contentList(), stored.get('velmo.catalog.live')]).toEqual(before);
});

test('a stored copy that somebody changed is thrown away and replaced, but never by an older catalog', async () => {
  served = signed(catalog(7, ['marouni']));
  await started().refresh('daily');
  stored.set('velmo.catalog.live', String(stored.get('velmo.catalog.live')).replace('Sahl', 'Sahi'));
  const keeper = started();
  expect(added()).toEqual([]);
  served = signed(catalog(6, ['old']));
  expect(await keeper.refresh('daily')).toBe('serial');
  now += 24 * HOUR;
  served = signed(catalog(7, ['marouni']));
  expect(await keeper.refresh('daily')).toBe('accepted');
});

test.each<[string, CatalogReason, number, string | null, boolean]>([
  ['a day after an answer', 'daily', 24 * HOUR, 'x', true],
  ['a minute earlier', 'daily', 24 * HOUR - 60_000, 'x', false],
  ['an hour after a failure', 'daily', HOUR, null, true],
  ['a minute earlier than that', 'daily', HOUR - 60_000, null, false],
  ['ten minutes on, in a list of reciters', 'picker', HOUR / 6, 'x', true],
  ['nine minutes on', 'picker', (HOUR / 60) * 9, null, false],
  ['before the last answer, by a clock that was set back', 'daily', -HOUR, 'x', true],
])('%s (%s), the server is asked or left alone', async (_, reason, later, answer, asks) => {
  const keeper = started();
  served = answer;
  await keeper.refresh('daily');
  now += later;
  const result = await keeper.refresh(reason);
  expect([result !== 'throttled', asked.length === 2]).toEqual([asks, asks]);
});

test('who asks meanwhile shares the answer; one that never comes holds nobody up', async () => {
  const keeper = started();
  let answer = (_: string) => {};
  served = new Promise((resolve) => {
    answer = resolve;
  });
  const [first, second] = [keeper.refresh('daily'), keeper.refresh('picker')];
  await Promise.resolve();
  now += 60_000;
  served = signed(catalog(2, ['marouni']));
  expect(await keeper.refresh('picker')).toBe('accepted');
  answer(signed(catalog(3, ['late'])));
  expect([await first, await second]).toEqual(['dropped', 'dropped']);
  expect([asked.length, added()]).toEqual([2, ['marouni']]);
});

test('each channel has its own catalog, and an answer for the other one is dropped', async () => {
  const keeper = started();
  served = signed(catalog(2, ['marouni']));
  await keeper.refresh('daily');
  now += 24 * HOUR;
  const late = keeper.refresh('daily');
  keeper.setChannel('test');
  expect(added()).toEqual([]);
  expect(await late).toBe('dropped');
  served = signed(catalog(1, ['tried-out']));
  expect(await keeper.refresh('daily')).toBe('accepted');
  expect(asked.at(-1)).toContain('/quran-test.json');
  keeper.setChannel('live');
  expect(added()).toEqual(['marouni']);
});
