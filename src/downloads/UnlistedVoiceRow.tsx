import { initials, unlistedVoiceRow } from '@/core/content/download-rows';
import { type UnlistedVoice, voiceDownloads, voiceKey } from '@/src/content/voices';
import { useI18n } from '@/src/ui/i18n';
import { DownloadRow } from './DownloadRow';
import type { RemoveTap } from './use-remove-tap';

/** A voice that is no longer offered. Its files can only be removed. */
export function UnlistedVoiceRow({ left, remove }: { left: UnlistedVoice; remove: RemoveTap }) {
  const { id, voice } = left;
  const key = voiceKey(id);
  return (
    <DownloadRow
      title={voice}
      mark={initials(voice)}
      view={unlistedVoiceRow(left, remove.armed === key, useI18n())}
      onTap={() => {}}
      onRemove={() => remove.tap(key, () => voiceDownloads.remove(id))}
      testID={`downloads.${id}`}
    />
  );
}
