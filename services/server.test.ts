// @vitest-environment node
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { type IncomingMessage, request } from 'node:http';
import type { Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { brotliCompressSync, gzipSync } from 'node:zlib';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Server, startServer } from './server';

const PAGE = '<title>Velmo</title>';
const HASHED = `/entry-${'0123456789abcdef'.repeat(2)}.js`;
const FILES = {
  'secret.txt': 'not for you',
  'app/index.html': PAGE,
  'app/.stamp': 'not for you',
  [`app${HASHED}`]: 'start()',
  [`app${HASHED}.gz`]: gzipSync('start()'),
  [`app${HASHED}.br`]: brotliCompressSync('start()'),
  'packs/audio/1.mp3': '0123456789',
};

const root = mkdtempSync(join(tmpdir(), 'house-'));
let server: Server;

beforeAll(async () => {
  for (const [name, content] of Object.entries(FILES)) {
    mkdirSync(dirname(join(root, name)), { recursive: true });
    writeFileSync(join(root, name), content);
  }
  server = await startServer({ app: join(root, 'app'), packs: join(root, 'packs') });
});

afterAll(async () => {
  await server.close();
  rmSync(root, { recursive: true });
});

const get = async (path: string, headers = {}) => {
  const answer = await fetch(server.address + path, { headers });
  return { status: answer.status, headers: answer.headers, text: await answer.text() };
};

test('each screen opens with the one page; a program that asks for what is not there is told so', async () => {
  for (const path of ['/', '/surah/2?ayah=255'])
    expect(await get(path, { accept: 'text/html,*/*' })).toMatchObject({ status: 200, text: PAGE });
  expect(await get('/audio/2.mp3')).toMatchObject({ status: 404, text: '{"error":"not found"}' });
});

test('a server that listens to all networks names an address that a browser can open', async () => {
  const open = await startServer({ host: '0.0.0.0' });
  expect(open.address).toMatch(/^http:\/\/localhost:\d+$/);
  expect((await fetch(`${open.address}/health`)).status).toBe(200);
  await open.close();
});

test('the font of a printed page is made when it is first asked for', async () => {
  const font = await get('/fonts/qcf4/1/p3.ttf', { range: 'bytes=0-3' });
  expect(font).toMatchObject({ status: 206, text: '\0\x01\0\0' });
  expect(font.headers.get('content-type')).toBe('font/ttf');
  expect((await get('/fonts/qcf4/1/p605.ttf')).status).toBe(404);
});

test('a hashed file is kept for good and comes packed; the page is asked for again each time', async () => {
  for (const encoding of ['br', 'gzip']) {
    const packed = await get(HASHED, { 'accept-encoding': encoding });
    expect(packed.text).toBe('start()');
    expect(packed.headers.get('content-encoding')).toBe(encoding);
  }
  const script = await get(HASHED);
  expect(script.headers.get('cache-control')).toContain('immutable');
  const page = await get('/');
  expect(page.headers.get('cache-control')).toBe('no-cache');
  const again = await get('/', { 'if-none-match': page.headers.get('etag') });
  expect(again).toMatchObject({ status: 304, text: '' });
});

test.each([
  ['bytes=2-4', 206, '234', 'bytes 2-4/10'],
  ['bytes=7-', 206, '789', 'bytes 7-9/10'],
  ['bytes=-2', 206, '89', 'bytes 8-9/10'],
  ['bytes=5-99', 206, '56789', 'bytes 5-9/10'],
  ['bytes=10-', 416, '', 'bytes */10'],
])('a player gets the stretch %s of a recitation', async (range, status, text, told) => {
  const answer = await get('/audio/1.mp3', { range });
  expect(answer).toMatchObject({ status, text });
  expect(answer.headers.get('content-range')).toBe(told);
});

test.each(['/%2e%2e/secret.txt', '/..%2fsecret.txt', '/audio/..%5c..%5csecret.txt', '/.stamp', '/%00', '/%'])(
  'nothing outside of the folders is handed out: %s',
  async (path) => expect((await get(path)).status).toBe(404),
);

test.each([{ path: '///' }, { method: 'TRACE' }, { headers: { host: 'a b' } }])(
  'what is no request is refused: %j',
  async (broken) => {
    const [answer] = (await once(request(server.address, broken).end(), 'response')) as [IncomingMessage];
    answer.resume();
    expect(answer.statusCode).toBe(400);
  },
);

test('a client that breaks the TV’s protocol ends only its own connection', async () => {
  const ip = /ip=([\d.]+)/.exec((await get('/tv')).text)?.[1];
  const headers = {
    connection: 'Upgrade',
    upgrade: 'websocket',
    'sec-websocket-version': '13',
    'sec-websocket-key': 'dGhlIHNhbXBsZSBub25jZQ==',
  };
  const client = request(`http://${ip}:8001`, { headers }).end();
  const [, connection] = (await once(client, 'upgrade')) as [IncomingMessage, Socket];
  connection.write(Buffer.of(0x81, 1, 65)); // lacks the mask that each frame of a client needs
  await once(connection.resume(), 'close');
  expect((await get('/health')).status).toBe(200);
});
