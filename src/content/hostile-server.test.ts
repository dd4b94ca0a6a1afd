// @vitest-environment node
import 'fake-indexeddb/auto';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { contentList, resetContentList } from '@/core/content/list';
import { logEntries } from '@/core/document/log';
import { pageFont } from '@/data/pages.mjs';
import { readCatalog, signedCatalog } from '@/services/catalog';

// An attacker who controls the pack server or the connection can send any answer.

type Answer = (response: ServerResponse, path: string) => void;

/** Newest first. */
let answers: [paths: RegExp, answer: Answer][] = [];
const serve = (paths: RegExp, answer: Answer) => answers.unshift([paths, answer]);
let sent = 0;
const own = require('../../data/built/layers/ar-tajweed.json') as { surahs: string[][] };
const stored = new Map<string, string>();
const server = createServer(({ url = '' }, response) => {
  const [, answer] = answers.find(([paths]) => paths.test(url)) ?? [];
  if (answer) answer(response, url);
  else response.writeHead(404).end();
});

const json =
  (value: unknown): Answer =>
  (response) =>
    response.end(JSON.stringify(value));

/** Sends data until the client closes the connection. */
const endless: Answer = (response) => {
  const more = () => {
    if (response.destroyed || sent > 500_000_000) return response.end();
    sent += 64_000;
    if (response.write(' '.repeat(64_000))) setImmediate(more);
    else response.once('drain', more);
  };
  more();
};

beforeAll(async () => {
  await new Promise<void>((open) => server.listen(0, open));
  vi.stubEnv('EXPO_PUBLIC_PACK_SERVER', `http://localhost:${(server.address() as AddressInfo).port}`);
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  });
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
  resetContentList();
});

test('a hostile pack server changes no letter, fills nothing, and leaves the app quick', async () => {
  const { addedTables, askContentCatalog } = await import('./catalog');
  const { updatePorts } = await import('./updates');
  const { unlistedVoices, voiceDownloads } = await import('./voices');
  const { pageFonts } = await import('@/src/reader/page-fonts');
  const { modelFiles } = await import('@/src/listening/model');
  const { quranText } = await import('@/src/quran/text');
  const { files } = await import('@/src/platform/files');
  const stamps = (await import('@/src/state/stored')).stored('velmo.catalog.live.stamps');
  let read = 0;
  /** Waits for a new log entry. */
  const logged = async (event: string) => {
    const news = () => logEntries().slice(read);
    await vi.waitFor(() => expect(news().map((entry) => entry.event)).toContain(event), 10_000);
    read += news().length;
  };
  const [voice] = contentList().packs;
  const onPhone = () => (['documents', 'cache'] as const).flatMap((root) => files.list(root));

  // Endless answers.
  serve(/./, endless);
  askContentCatalog('picker');
  voiceDownloads.start(voice);
  const began = performance.now();
  expect(await pageFonts.ensurePageFont(1, 'plain')).toBe(false);
  expect(await updatePorts.latest()).toBeNull();
  await modelFiles.check();
  await vi.waitFor(() => expect(voiceDownloads.progress(voice.id).status).toBe('error'));
  const tooLong = () => logEntries().filter(({ event }) => event === 'answer-too-long');
  await vi.waitFor(() => expect(tooLong()).toHaveLength(5), 10_000);
  expect(performance.now() - began).toBeLessThan(10_000);
  expect(sent).toBeLessThan(50_000_000); // includes what never left the server's buffers
  answers = [];
  read = logEntries().length;

  // The font of page 604 for page 1.
  serve(/\/p1\.ttf$/, (response) => response.end(pageFont(604)));
  expect(await pageFonts.ensurePageFont(1, 'plain')).toBe(false);
  await logged('page-font-failed');

  // Lists without files.
  serve(/manifest\.json$/, json({ files: [] }));
  voiceDownloads.start(voice);
  await logged('pack-list-refused');
  expect(voiceDownloads.progress(voice.id).status).toBe('error');
  await modelFiles.start();
  await logged('model-list-refused');

  // A catalog of another channel, then one that replaces a text of the app, and whose own text has the wrong digest.
  const catalog = await readCatalog('data/built/packs');
  const [french] = catalog.layers;
  const layers = [...catalog.layers, { ...french, id: 'ar-tajweed' }];
  const askAgain = () => {
    stamps.update((now) => ({ ...now, answered: 0, failed: 0 })); // so that a check is due
    askContentCatalog('picker');
  };
  serve(/quran\.json/, json(signedCatalog({ ...catalog, serial: 99 }, 'test')));
  askAgain();
  await logged('content-catalog-refused');
  expect(contentList().added).toEqual([]);
  serve(/quran\.json/, json(signedCatalog({ ...catalog, layers })));
  askAgain();
  await logged('content-entries-refused');
  serve(/layers\/fr\.json/, json({ surahs: [['Nothing of the kind']] }));
  expect(await addedTables.text('fr')).toBeNull();
  await logged('content-data-refused');
  expect(await new Promise((answer) => quranText.ensure(['ar-tajweed'], answer))).toBe(true);
  expect(quranText.ayah('ar-tajweed', 112, 1)).toBe(own.surahs[111][0]);

  expect(onPhone()).toEqual([]);
  expect(unlistedVoices(contentList().packs)).toEqual([]);
});
