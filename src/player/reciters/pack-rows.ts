import { useEffect, useState } from 'react';
import type { QuranPack } from '@/core/content/terms';
import { type ReciterRow, reciterRow } from '@/core/player/reciter-rows';
import { hasVoiceFile, voiceControls, voiceDownloads, voiceKey, voices } from '@/src/content/voices';
import { wifiGate } from '@/src/content/wifi-gate';
import { files } from '@/src/platform/files';
import { useI18n } from '@/src/ui/i18n';

/** Returns a function that describes a pack: what of it is on this phone, and how its download is doing. */
export function usePackRows(): (pack: QuranPack) => ReciterRow {
  const i18n = useI18n();
  voices.use();
  const [freeBytes, setFree] = useState<number | null>(null);
  useEffect(() => {
    files.room().then(setFree, () => setFree(null));
  }, []);
  return (pack) =>
    reciterRow(
      {
        pack,
        hasFile: (name) => hasVoiceFile(pack.id, name),
        manifest: voiceDownloads.cachedManifest(pack.id),
        progress: voiceDownloads.progress(pack.id),
        freeBytes,
      },
      i18n,
    );
}

/** Asks first if the download is large and the phone isn't on Wi-Fi. */
export const startDownload = (pack: QuranPack, bytes: number) =>
  void wifiGate.gatedStart(voiceKey(pack.id), bytes, voiceControls(pack));

export function stopDownload(pack: QuranPack) {
  wifiGate.forget(voiceKey(pack.id));
  voiceDownloads.cancel(pack.id);
}
