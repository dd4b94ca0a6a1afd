import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import type { FilePath } from './files.types';

/** The files as a newly opened page sees them. */
async function openPage() {
  vi.resetModules();
  const { files } = await import('./files.web');
  await files.open();
  return files;
}

test('files are there at once, and after a reload', async () => {
  const before = await openPage();
  before.writeText('documents/masjids/index.json', 'مسجد');
  before.writeText('documents/crash.log', 'old');
  before.writeText('documents/crash.log', 'new');
  expect(before.readText('documents/crash.log')).toBe('new');
  await before.writeBytes('cache/quran-tmp/husary/001.mp3', new Uint8Array([1, 2, 3]));
  before.move('cache/quran-tmp/husary/001.mp3', 'documents/quran/husary/001.mp3');
  await before.writeBytes('cache/last', new Uint8Array()); // saved after all earlier changes

  const files = await openPage();
  expect(files.readText('documents/masjids/index.json')).toBe('مسجد');
  expect(files.size('documents/masjids/index.json')).toBe(8);
  expect(files.readText('documents/crash.log')).toBe('new');
  expect(await files.readBytes('documents/quran/husary/001.mp3')).toEqual(new Uint8Array([1, 2, 3]));
  expect(files.size('cache/quran-tmp/husary/001.mp3')).toBeNull();
  expect(files.list('documents')).toEqual([
    { name: 'crash.log', folder: false, bytes: 3 },
    { name: 'masjids', folder: true, bytes: 0 },
    { name: 'quran', folder: true, bytes: 0 },
  ]);
  const address = files.address('documents/quran/husary/001.mp3');
  expect((await (await fetch(address)).arrayBuffer()).byteLength).toBe(3);

  files.remove('documents/quran');
  expect(files.list('documents/quran/husary')).toEqual([]);
  expect(await files.readBytes('documents/quran/husary/001.mp3')).toBeNull();
});

test('what the database refuses is there for now, and the log has it', async () => {
  const files = await openPage();
  const { logText } = await import('@/core/document/log');
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  files.writeText('documents/crash.log', 'new');
  await expect(files.writeBytes('cache/last', new Uint8Array())).rejects.toThrow('full');
  put.mockRestore();
  expect(files.readText('documents/crash.log')).toBe('new');
  expect(logText()).toContain('files-not-saved');
});

test.each(['../databases/velmo', 'quran/../../x', 'quran//x', 'quran/%2e%2e/x', 'quran/..\\x', ''])(
  'no name leads out of its folder: %j',
  async (name) => {
    const files = await openPage();
    const path = `documents/${name}` as FilePath;
    expect(() => files.writeText(path, '')).toThrow('Not a file');
    expect(() => files.remove(path)).toThrow('Not a file');
  },
);
