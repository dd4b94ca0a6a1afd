// @vitest-environment node
import 'fake-indexeddb/auto';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { AppUpdates } from '@/core/content/updates';
import { fileSha256 } from '@/src/platform/digests';
import { files } from '@/src/platform/files';
import { installer } from '@/src/platform/installer';

const PACKAGE = new Uint8Array(100_000).map((_, i) => i % 251);
const FILE = 'cache/updates/velmo.apk';

let server: string;
let record: Record<string, unknown>;
let served: Uint8Array;
const house = createServer((request, response) => {
  const from = Number(/bytes=(\d+)-/.exec(request.headers.range ?? '')?.[1] ?? 0);
  const isPackage = request.url?.endsWith('.apk');
  response.writeHead(from ? 206 : 200).end(isPackage ? served.subarray(from) : JSON.stringify(record));
});

beforeAll(async () => {
  await new Promise<void>((open) => house.listen(0, open));
  server = `http://localhost:${(house.address() as AddressInfo).port}`;
  vi.stubEnv('EXPO_PUBLIC_PACK_SERVER', `${server}/`); // as people copy it from a browser
});
afterAll(() => void house.close());

async function publish(more = {}) {
  const { signedRelease } = await import('@/services/release');
  const facts = { version: '1.2.0', versionCode: 12, sha: 'abc', url: `${server}/apk/velmo.apk` };
  record = { ...signedRelease(PACKAGE, { ...facts, publishedAt: '2026-03-01' }), ...more };
  served = PACKAGE;
}

/** Starts the app with an installer that only records which package it opens. */
async function start() {
  const { updatePorts } = await import('./updates');
  const installed: string[] = [];
  const updates = new AppUpdates({
    ...updatePorts,
    install: async () => void installed.push(await fileSha256(FILE)),
    wait: async () => {},
  });
  await updates.check();
  return { updates, installed };
}

beforeEach(async () => {
  for (const folder of ['cache/updates', 'cache/parts'] as const) files.remove(folder);
  vi.spyOn(installer, 'signerMatches').mockReturnValue(true);
  await publish();
});

test('a new version is brought, looked at and handed to the installer', async () => {
  const { updates, installed } = await start();
  expect(updates.read()).toMatchObject({ status: 'available', release: { version: '1.2.0' }, received: 0 });
  await updates.install();
  expect(installed).toEqual([record.sha256]);
  expect(updates.read()).toMatchObject({ status: 'ready', received: PACKAGE.length });
});

test.each([
  ['another size', { bytes: 5 }],
  ['another digest', { sha256: 'ab'.repeat(32) }],
  ['a higher number', { versionCode: 13 }],
  ['no number', { versionCode: 'x' }],
  ['a package from elsewhere', { url: 'http://localhost/apk/velmo.apk' }],
])('a release with %s than was signed is none', async (_, altered) => {
  await publish(altered);
  const { updates } = await start();
  expect(updates.read()).toMatchObject({ status: 'offline', release: null });
});

test('a package with one altered byte is thrown away, whenever it was altered', async () => {
  const altered = PACKAGE.map((byte, at) => (at === 50_000 ? 7 : byte));
  served = altered;
  const first = await start();
  await first.updates.install();
  expect(first.updates.read()).toMatchObject({ status: 'error', error: 'verify' });

  await files.writeBytes(FILE, altered); // after the download
  const second = await start();
  expect(second.updates.read().status).toBe('ready');
  await second.updates.install();
  expect(second.updates.read()).toMatchObject({ status: 'error', error: 'verify' });
  expect([first.installed, second.installed, files.size(FILE)]).toEqual([[], [], null]);
});

test('a package of another signer is never opened', async () => {
  vi.spyOn(installer, 'signerMatches').mockReturnValue(false);
  const { updates, installed } = await start();
  await updates.install();
  expect([updates.read().error, installed, files.size(FILE)]).toEqual(['signer', [], null]);
});
