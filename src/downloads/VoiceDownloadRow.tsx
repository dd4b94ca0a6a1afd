import { useEffect, useState } from 'react';
import { initials, packCounts, packRow } from '@/core/content/download-rows';
import { contentName } from '@/core/content/names';
import type { QuranPack } from '@/core/content/terms';
import { hasVoiceFile, voiceControls, voiceDownloads, voiceKey, voices } from '@/src/content/voices';
import { useIsWaitingForWifi, wifiGate } from '@/src/content/wifi-gate';
import { useI18n } from '@/src/ui/i18n';
import { DownloadRow } from './DownloadRow';
import type { RemoveTap } from './use-remove-tap';

type Props = { pack: QuranPack; inUse: boolean; freeBytes: number | null; remove: RemoveTap };

/** The badge of voices that read a translation. */
const ALEF = 'اُ';

export function VoiceDownloadRow({ pack, inUse, freeBytes, remove }: Props) {
  const id = voiceKey(pack.id);
  const i18n = useI18n();
  const manifest = useManifest(pack);
  const waitingWifi = useIsWaitingForWifi(id);
  voices.use(({ storeVersion, progress }) => [storeVersion, progress[pack.id]]);

  const progress = voiceDownloads.progress(pack.id);
  const counts = packCounts(pack, (name) => hasVoiceFile(pack.id, name), manifest);
  const armed = remove.armed === id;
  const view = packRow({ ...counts, progress, inUse, waitingWifi, freeBytes, armed }, i18n);

  return (
    <DownloadRow
      title={contentName(pack, i18n)}
      mark={pack.kind === 'recitation' || inUse ? initials(pack.voice) : ALEF}
      view={view}
      onTap={() => wifiGate.onTap(view.action, id, counts.missingBytes, voiceControls(pack))}
      onRemove={() => remove.tap(id, () => voiceDownloads.remove(pack.id))}
      testID={`downloads.${pack.id}`}
    />
  );
}

/** The files of a pack with their sizes. Null until the server's list is loaded. */
function useManifest(pack: QuranPack) {
  const [, told] = useState(0);
  useEffect(() => {
    let live = true;
    voiceDownloads.manifest(pack).then(() => live && told((times) => times + 1));
    return () => {
      live = false;
    };
  }, [pack]);
  return voiceDownloads.cachedManifest(pack.id);
}
