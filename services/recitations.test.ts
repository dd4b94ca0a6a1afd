// @vitest-environment node
import { createHash } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { readTimings } from '@/core/player/timings';
import { type Server, startServer } from './server';

const recordings = mkdtempSync(join(tmpdir(), 'recordings-'));
let server: Server;

beforeAll(async () => {
  server = await startServer({ recordings });
});
afterAll(async () => {
  await server.close();
  rmSync(recordings, { recursive: true });
});

type Entry = { name: string; bytes: number; sha256: string };

const get = (path: string, headers = {}) => fetch(`${server.address}/recitations/${path}`, { headers });
const bytesOf = async (path: string, headers = {}) =>
  new Uint8Array(await (await get(path, headers)).arrayBuffer());
const entries = async (voice: string): Promise<Entry[]> =>
  (await (await get(`${voice}/manifest.json`)).json()).files;
const sha256 = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest('hex');

test('each file is as its manifest says, as long as its timings, and comes in stretches', async () => {
  const files = await entries('rovask');
  expect(files).toHaveLength(116);
  const timings = readTimings(require('../data/built/timings/rovask.json'));
  for (const { name, bytes } of files) {
    const end = timings.cues(parseInt(name, 10)).at(-1)?.endMs;
    if (end && Math.abs(bytes / 4 - end) >= 36)
      throw new Error(`${name} is ${bytes / 4} ms long, not ${end}`);
  }
  for (const name of ['112.mp3', 'bismillah.mp3']) {
    const whole = await bytesOf(`rovask/${name}`);
    expect(files).toContainEqual({ name, bytes: whole.length, sha256: sha256(whole) });
    const part = await get(`rovask/${name}`, { range: 'bytes=1000-1999' });
    expect(part.status).toBe(206);
    expect(new Uint8Array(await part.arrayBuffer())).toEqual(whole.slice(1000, 2000));
  }
});

test('a recording takes the place of the tones, in the manifest too', async () => {
  mkdirSync(join(recordings, 'ur-tolan'));
  writeFileSync(join(recordings, 'ur-tolan/108.mp3'), 'a voice');
  expect(new TextDecoder().decode(await bytesOf('ur-tolan/108.mp3'))).toBe('a voice');
  const found = (await entries('ur-tolan')).find(({ name }) => name === '108.mp3');
  expect(found).toEqual({ name: '108.mp3', bytes: 7, sha256: sha256(Buffer.from('a voice')) });
});

test.each(['nobody/1.mp3', 'rovask/115.mp3', 'rovask/digests.json', 'rovask/..'])(
  'there is no %s',
  async (path) => expect((await get(path)).status).toBe(404),
);
