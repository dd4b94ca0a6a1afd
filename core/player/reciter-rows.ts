import { fraction, initials, packCounts, roomNeeded } from '@/core/content/download-rows';
import type { PackManifest } from '@/core/content/manifest';
import { isRunning, type PackProgress } from '@/core/content/pack-downloads';
import type { QuranPack } from '@/core/content/terms';
import type { I18n } from '@/core/text/i18n';

const SURAHS = 114;

type ReciterInput = {
  pack: QuranPack;
  hasFile: (name: string) => boolean;
  manifest: PackManifest | null;
  progress: PackProgress;
  freeBytes: number | null;
};

export type ReciterRow = {
  pack: QuranPack;
  /** Up to two letters that stand for the voice. */
  mark: string;
  detail: string;
  /** What a tap does with the download. Unless it stops one, the tap also selects the reciter. */
  action: 'stop' | 'retry' | null;
  /** Empty if there is nothing to download. */
  downloadLabel: string;
  missingBytes: number;
  downloaded: number;
  /** The progress of a running download from 0 to 1, else null. */
  progress: number | null;
};

/** A reciter in the list to choose from, with the state of the download. */
export function reciterRow(
  { pack, hasFile, manifest, progress, freeBytes }: ReciterInput,
  i18n: I18n,
): ReciterRow {
  const { t, number, bytes } = i18n;
  const { have, missingBytes: left } = packCounts(pack, hasFile, manifest);
  const missingBytes = have > 0 ? left : pack.downloadBytes;
  const status = progress.whole ? progress.status : 'idle';
  const isDownloading = isRunning({ ...progress, status });
  const hasStopped = !isDownloading && status !== 'idle' && have < SURAHS;
  const size = bytes(missingBytes);
  const detail = () => {
    if (status === 'checking') return t('player.reciter.checking');
    if (status === 'running')
      return t('player.reciter.downloading', { done: number(have), total: number(SURAHS) });
    if (hasStopped) {
      const wanted = Math.round((pack.downloadBytes * (SURAHS - have)) / SURAHS);
      return t(`downloads.stopped.${status}` as 'downloads.stopped.full', {
        size: bytes(roomNeeded(wanted, freeBytes)),
      });
    }
    if (have >= SURAHS) return t('player.reciter.onPhone');
    if (have > 0) return t('player.reciter.some', { done: number(have), total: number(SURAHS) });
    return t('player.reciter.none');
  };
  const get = have > 0 ? t('player.reciter.getRest', { size }) : t('player.reciter.get', { size });
  return {
    pack,
    mark: initials(pack.voice) || pack.voice.slice(0, 1),
    detail: detail(),
    action: isDownloading ? 'stop' : hasStopped ? 'retry' : null,
    downloadLabel: have >= SURAHS || isDownloading || missingBytes <= 0 ? '' : get,
    missingBytes,
    downloaded: have,
    progress: isDownloading
      ? fraction(progress.bytesDone + (progress.current?.received ?? 0), progress.bytesTotal)
      : null,
  };
}
