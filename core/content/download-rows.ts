import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import { type PackManifest, SURAH_NUMBERS } from './manifest';
import { FREE_MARGIN_BYTES, type PackProgress } from './pack-downloads';
import { packFileName } from './packs';
import type { QuranPack } from './terms';

// The rows of the downloads screen: their texts, what a tap does, and whether they can be removed.

export type DownloadRowView = {
  detail: string;
  /** What a tap does. "now" starts a download that waits for Wi-Fi. */
  action: 'none' | 'get' | 'retry' | 'now' | 'stop';
  /** The label of that action, at the row's end. */
  actionLabel: string;
  failed: boolean;
  /** Progress of a running download, from 0 to 1. */
  progress: number | null;
  /** The label of the remove button. Null if there is nothing to remove. */
  removeLabel: string | null;
};

const SURAHS = SURAH_NUMBERS.length;

/** How much of a pack is on the phone. Estimates the sizes until the list of files is loaded. */
export function packCounts(
  pack: QuranPack,
  hasFile: (name: string) => boolean,
  manifest: PackManifest | null,
) {
  const surahs = SURAH_NUMBERS.map((surah) => packFileName(pack, surah));
  const files = manifest?.length
    ? manifest
    : surahs.map((name) => ({ name, bytes: pack.downloadBytes / SURAHS }));
  const sum = (wanted: boolean) =>
    Math.round(files.reduce((all, { name, bytes }) => all + (hasFile(name) === wanted ? bytes : 0), 0));
  return { have: surahs.filter(hasFile).length, bytesOnPhone: sum(true), missingBytes: sum(false) };
}

/** How many bytes the user must free before a download fits. */
export const roomNeeded = (missingBytes: number, freeBytes: number | null) =>
  freeBytes === null ? missingBytes : Math.max(0, missingBytes + FREE_MARGIN_BYTES - freeBytes);

export type PackRowInput = ReturnType<typeof packCounts> & {
  progress: PackProgress;
  inUse: boolean;
  waitingWifi: boolean;
  freeBytes: number | null;
  armed: boolean;
};

export function packRow(input: PackRowInput, i18n: I18n): DownloadRowView {
  const { have, bytesOnPhone, missingBytes, progress, waitingWifi, freeBytes, armed } = input;
  const { t, number, bytes } = i18n;
  const status = progress.whole ? progress.status : 'idle'; // the player shows what it fetches
  if (status === 'checking') return row(t('downloads.checking'), { action: 'stop' });
  if (status === 'running') {
    const { bytesDone, bytesTotal, current } = progress;
    const share = fraction(bytesDone + (current?.received ?? 0), bytesTotal);
    const counts = { done: number(have), total: number(SURAHS), percent: number(percentOf(share)) };
    return row(t('downloads.running', counts), { action: 'stop', progress: share });
  }
  const remove = have > 0 ? removeLabel(armed, bytesOnPhone, i18n) : null;
  if (waitingWifi) return row(t('downloads.waitingWifi'), { action: 'now', removeLabel: remove });

  const n = number(SURAHS);
  const whole = have >= SURAHS;
  if (!whole && status !== 'idle') return stopped(status, roomNeeded(missingBytes, freeBytes), remove, i18n);
  const size = bytes(bytesOnPhone);
  const state = whole
    ? t('downloads.pack.done', { n, size })
    : have > 0
      ? t('downloads.pack.some', { have: number(have), n, size })
      : t('downloads.pack.none', { n });
  const detail = input.inUse ? t('downloads.inUse', { detail: state }) : state;
  if (whole) return row(detail, { removeLabel: remove });
  const missing = bytes(missingBytes);
  const actionLabel =
    have > 0
      ? t('downloads.getRest', { n: number(SURAHS - have), size: missing })
      : t('downloads.get', { size: missing });
  return row(detail, { action: 'get', actionLabel, removeLabel: remove });
}

/** A voice that is no longer offered, but still has files on the phone. */
export function unlistedVoiceRow(
  { have, bytesOnPhone }: Pick<PackRowInput, 'have' | 'bytesOnPhone'>,
  armed: boolean,
  i18n: I18n,
): DownloadRowView {
  const { t, number, bytes } = i18n;
  const counts = { have: number(have), n: number(SURAHS), size: bytes(bytesOnPhone) };
  return row(t('downloads.pack.some', counts), { removeLabel: removeLabel(armed, bytesOnPhone, i18n) });
}

export type PagesRowInput = {
  have: number;
  total: number;
  status: 'idle' | 'running' | 'full' | 'failed';
  online: boolean | null;
  /** The size of all pages. */
  bytes: number;
  waitingWifi: boolean;
  freeBytes: number | null;
  armed: boolean;
};

/** The estimated size of the downloaded and of the missing pages. */
export function pagesBytes({ have, total, bytes }: Pick<PagesRowInput, 'have' | 'total' | 'bytes'>) {
  const page = total > 0 ? bytes / total : 0;
  return { onPhone: Math.round(page * have), missing: Math.round(page * (total - have)) };
}

export function pagesRow(input: PagesRowInput, i18n: I18n): DownloadRowView {
  const { have, total, status, online, waitingWifi, freeBytes, armed } = input;
  const { t, number, bytes } = i18n;
  const counts = { have: number(have), n: number(total) };
  const { onPhone, missing } = pagesBytes(input);
  if (status === 'running') {
    return row(t('downloads.pages.running', counts), { action: 'stop', progress: fraction(have, total) });
  }
  const remove = have > 0 ? removeLabel(armed, onPhone, i18n) : null;
  if (waitingWifi) return row(t('downloads.waitingWifi'), { action: 'now', removeLabel: remove });
  if (have >= total) return row(t('downloads.pages.done', counts), { removeLabel: remove });
  if (status === 'full') return stopped('full', roomNeeded(missing, freeBytes), remove, i18n);
  if (status === 'failed') return stopped(online === false ? 'offline' : 'error', 0, remove, i18n);
  const actionLabel = t('downloads.pages.getAll', { size: bytes(missing) });
  return row(t('downloads.pages.some', counts), { action: 'get', actionLabel, removeLabel: remove });
}

export type ModelRowInput = {
  phase: 'present' | 'checking' | 'offline' | 'downloading' | 'failed' | 'needed';
  missingBytes: number;
  received: number;
  total: number;
  failure: 'network' | 'server' | 'damaged' | 'space' | 'other' | null;
  waitingWifi: boolean;
  armed: boolean;
};

export function modelRow(input: ModelRowInput, { t, number, bytes }: I18n): DownloadRowView {
  const { phase, missingBytes, received, total, failure, waitingWifi, armed } = input;
  const waits = waitingWifi && phase !== 'present' && phase !== 'downloading';
  if (waits) return row(t('downloads.waitingWifi'), { action: 'now' });
  const stopped = () =>
    row(t('downloads.model.failed', { reason: t(`hifzR2.model.why.${failure ?? 'other'}`) }), {
      action: 'retry',
      failed: true,
    });
  switch (phase) {
    case 'present': {
      const removeLabel = t(armed ? 'downloads.remove.confirm.plain' : 'downloads.remove');
      return row(t('downloads.model.here'), { removeLabel });
    }
    case 'checking':
      return row(t('downloads.model.checking'));
    case 'offline':
      return failure ? stopped() : row(t('downloads.model.offline'), { action: 'retry', failed: true });
    case 'downloading': {
      const progress = fraction(received, total);
      return row(t('downloads.model.running', { percent: number(percentOf(progress)) }), { progress });
    }
    case 'failed':
      return stopped();
    case 'needed': {
      const actionLabel = missingBytes > 0 ? t('downloads.get', { size: bytes(missingBytes) }) : '';
      return row(t('downloads.model.none'), { action: 'get', actionLabel });
    }
  }
}

/** Shown instead of a picture: "SM" for "Sahl Al-Marouni". */
export const initials = (voice: string) =>
  voice
    .split(/[\s&]+/)
    .filter((word) => /^[a-z]/i.test(word) && !/^(al|bin|ibn)$/i.test(word))
    .map((word) => word.replace(/^al-/i, '').charAt(0).toUpperCase())
    .slice(0, 2)
    .join('');

const row = (detail: string, more: Partial<DownloadRowView> = {}): DownloadRowView => ({
  detail,
  action: 'none',
  actionLabel: '',
  failed: false,
  progress: null,
  removeLabel: null,
  ...more,
});

function stopped(why: 'offline' | 'error' | 'full', room: number, removeLabel: string | null, i18n: I18n) {
  const key: TextKey = `downloads.stopped.${why}`;
  return row(i18n.t(key, { size: i18n.bytes(room) }), { action: 'retry', failed: true, removeLabel });
}

const removeLabel = (armed: boolean, onPhone: number, { t, bytes }: I18n) =>
  armed ? t('downloads.remove.confirm', { size: bytes(onPhone) }) : t('downloads.remove');

/** 0 while `whole` is unknown. */
export const fraction = (part: number, whole: number) =>
  whole > 0 ? Math.min(1, Math.max(0, part / whole)) : 0;

const percentOf = (share: number) => Math.floor(share * 100);
