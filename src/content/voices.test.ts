// @vitest-environment node
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { quranPacks } from '@/core/content/list';
import { files } from '@/src/platform/files';
import { unlistedVoices, voiceDownloads } from './voices';

test('a voice that was withdrawn can still be removed, with what had come of its next surah', async () => {
  await files.writeBytes('documents/quran/rovask/1.mp3', new Uint8Array(50));
  await files.writeBytes('documents/quran/sahl-marouni/bismillah.mp3', new Uint8Array(5));
  await files.writeBytes('documents/quran/sahl-marouni/1.mp3', new Uint8Array(50));
  await files.writeBytes('cache/parts/documents.quran.sahl-marouni.2.mp3.0f', new Uint8Array(50));
  expect(unlistedVoices(quranPacks())).toEqual([
    { id: 'sahl-marouni', voice: 'Sahl Marouni', have: 1, bytesOnPhone: 55 },
  ]);
  voiceDownloads.remove('sahl-marouni');
  expect(unlistedVoices(quranPacks())).toEqual([]);
  await vi.waitFor(() => expect(files.list('cache/parts')).toEqual([]));
  expect(files.size('documents/quran/rovask/1.mp3')).toBe(50);
});
