// @vitest-environment node
import 'fake-indexeddb/auto';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { type DownloadRequest, download, removePartialFiles } from './downloads';
import { fetchLongText } from './fetch-long-text';
import { files } from './files';

const SURAH = Uint8Array.from({ length: 60_000 }, (_, at) => (at * at) % 251);
const OTHER = SURAH.map((byte) => byte ^ 1);
const TO = 'documents/quran/husary/1.mp3';

type Answer = (from: number, response: ServerResponse) => void;

let answer: Answer;
const asked: number[] = [];
const server = createServer((request, response) => {
  const from = Number(/bytes=(\d+)-/.exec(request.headers.range ?? '')?.[1] ?? 0);
  asked.push(from);
  answer(from, response);
});

const whole: Answer = (from, response) =>
  from < SURAH.length
    ? response.writeHead(from ? 206 : 200).end(SURAH.subarray(from))
    : response.writeHead(416).end();
const breaksOff: Answer = (from, response) => {
  response.writeHead(from ? 206 : 200, { 'content-length': SURAH.length - from });
  response.write(SURAH.subarray(from, from + 20_000), () => setTimeout(() => response.destroy(), 20));
};
const page: Answer = (_, response) => response.writeHead(404).end('<h1>Not found</h1>');

const wanted = (more: Partial<DownloadRequest> = {}): DownloadRequest => ({
  address: `http://localhost:${(server.address() as AddressInfo).port}/1.mp3`,
  to: TO,
  bytes: SURAH.length,
  sha256: bytesToHex(sha256(SURAH)).toUpperCase(),
  ...more,
});
const bring = async (more?: Partial<DownloadRequest>) => (await download(wanted(more)).end).is;

beforeAll(() => new Promise<void>((open) => server.listen(0, open)));
afterAll(() => void server.close());
beforeEach(async () => {
  files.remove('cache/parts');
  await files.writeBytes(TO, new Uint8Array([7]));
  asked.length = 0;
});

test('a broken download goes on where it stopped, and lands only when it is whole', async () => {
  answer = breaksOff;
  expect(await bring()).toBe('offline');
  expect(files.size(TO)).toBe(1);
  expect(await bring()).toBe('offline');
  answer = whole;
  expect(await bring()).toBe('done');
  expect(asked).toEqual([0, 20_000, 40_000]);
  expect(await files.readBytes(TO)).toEqual(SURAH);
  expect(files.list('cache/parts')).toEqual([]);
});

test.each<[string, Answer, Partial<DownloadRequest>, string]>([
  ['an error page', page, {}, 'refused'],
  ['the bytes of another file', (_, response) => response.end(OTHER), {}, 'wrong'],
  ['more than was told', whole, { bytes: 50_000 }, 'wrong'],
  ['less than was told', whole, { bytes: 70_000 }, 'wrong'],
])('%s never takes the place of a good file', async (_, given, more, end) => {
  answer = given;
  expect(await bring(more)).toBe(end);
  expect(files.size(TO)).toBe(1);
});

test('a part of an older file is thrown away, and a server that knows no ranges is understood', async () => {
  answer = (_, response) => {
    response.writeHead(200, { 'content-length': OTHER.length });
    response.write(OTHER.subarray(0, 30_000), () => setTimeout(() => response.destroy(), 20));
  };
  await bring();
  answer = whole;
  expect(await bring()).toBe('done');
  expect(asked).toEqual([0, 30_000, 0]);

  answer = breaksOff;
  await bring();
  answer = (_, response) => response.end(SURAH);
  expect(await bring()).toBe('done');
  expect(await files.readBytes(TO)).toEqual(SURAH);
});

test('what came of a file can be thrown away, also while its download is just being stopped', async () => {
  answer = breaksOff;
  await bring();
  answer = (_, response) => response.writeHead(206).write(SURAH.subarray(20_000, 20_010));
  const stopped = download(wanted());
  setTimeout(() => {
    stopped.stop();
    void removePartialFiles('documents/quran/husary');
  }, 50);
  await stopped.end;
  await vi.waitFor(() => expect(files.list('cache/parts')).toEqual([]));
});

test('a long text is read whole, never continued, and not beyond its limit', async () => {
  const fetchText = (maxBytes: number) => fetchLongText(wanted().address, 'cache/long.txt', maxBytes, 1000);
  const text = 'مسجد '.repeat(10_000);
  answer = (_, response) => response.end(text);
  expect(await fetchText(100_000)).toBe(text);
  expect(await fetchText(100_000)).toBe(text);
  expect(await fetchText(80_000)).toBeNull();
  answer = breaksOff;
  expect(await fetchText(100_000)).toBeNull();
  answer = page;
  expect(await fetchText(100_000)).toBeNull();
  expect(new Set(asked)).toEqual(new Set([0]));
});

test('stopped, or left without an answer, it ends', async () => {
  answer = (_, response) => response.writeHead(200).write(SURAH.subarray(0, 10));
  const stopped = download(wanted());
  setTimeout(stopped.stop, 50);
  expect((await stopped.end).is).toBe('stopped');

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const silent = download(wanted());
  await vi.advanceTimersByTimeAsync(21_000);
  vi.useRealTimers();
  expect((await silent.end).is).toBe('offline');
});
