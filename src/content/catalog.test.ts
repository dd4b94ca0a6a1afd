// @vitest-environment node
import 'fake-indexeddb/auto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { contentList, resetContentList } from '@/core/content/list';
import { PACK_SERVER } from '@/core/text/addresses';
import { type Server, startServer } from '@/services/server';

let server: Server;
const stored = new Map<string, string>();

beforeAll(async () => {
  server = await startServer();
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (address: string, init: RequestInit) =>
    fetch(address.replace(PACK_SERVER, server.address), init),
  );
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  });
});
afterAll(async () => {
  await server.close();
  resetContentList();
});

test('the pack server’s own catalog is believed, and its texts and timings can be had', async () => {
  const { addedTables, askContentCatalog, catalogTextRefused } = await import('./catalog');
  askContentCatalog('daily');
  await vi.waitFor(() => expect(contentList().added).not.toEqual([]), 10_000);

  const french = await addedTables.text('fr');
  expect(french?.surahs[111][0]).toBe('Dis: «Il est Allah, Unique');
  const [cues, words] = await Promise.all([
    addedTables.cues('sahl-marouni'),
    addedTables.words('sahl-marouni'),
  ]);
  expect(cues?.surahs[2]).toHaveLength(286);
  expect(words?.surahs[1][0]?.map(([, word]) => word)).toEqual([1, 2, 3, 4]);
  expect([catalogTextRefused('fr'), catalogTextRefused('xx')]).toEqual([false, true]);
});
