// @vitest-environment node
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { quranPacks } from '@/core/content/list';
import { WifiGate } from '@/core/content/wifi-gate';
import { files } from '@/src/platform/files';
import { unlistedVoices, voiceControls, voiceDownloads } from './voices';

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

test('a download that breaks off before the phone tells that it has left the Wi-Fi waits for it, too', async () => {
  const [pack] = quranPacks();
  let leaveWifi = () => {};
  const gate = new WifiGate({
    network: {
      now: async () => ({ wifi: true, connected: true }),
      watch: (notify) => {
        leaveWifi = () => notify({ wifi: false, connected: true });
        return () => {};
      },
    },
    wifiOnly: () => true,
    ask: async () => null,
    say: () => {},
    log: () => {},
  });
  await gate.gatedStart('voice', 9, voiceControls(pack));
  await vi.waitFor(() => expect(voiceDownloads.progress(pack.id).status).toBe('offline')); // there is no server here
  leaveWifi();
  expect(gate.isWaiting('voice')).toBe(true);
});
