import { useEffect, useSyncExternalStore } from 'react';
import { type ReleaseRecord, readRelease } from '@/core/content/release';
import { AppUpdates, type UpdatePorts } from '@/core/content/updates';
import { log } from '@/core/document/log';
import { PACK_SERVER } from '@/core/text/addresses';
import { useOnAppReturn } from '@/src/platform/app-state';
import { appVersion } from '@/src/platform/app-version';
import { fileSha256, verifyP256Native } from '@/src/platform/digests';
import { download, removePartialFiles } from '@/src/platform/downloads';
import { fetchText } from '@/src/platform/fetch-text';
import { files } from '@/src/platform/files';
import { installer } from '@/src/platform/installer';

const PACKAGE = 'cache/updates/velmo.apk';
const RECORD_MAX_BYTES = 16_000;
/** Waits until the first screens have loaded. */
const FIRST_CHECK_MS = 4000;

export const updatePorts: UpdatePorts = {
  installed: appVersion.code,
  latest: latestRelease,
  isDownloaded: ({ bytes }) => files.size(PACKAGE) === bytes,
  async download({ url, bytes, sha256 }, notify) {
    const { is } = await download({ address: url, to: PACKAGE, bytes, sha256 }, notify).end;
    if (is === 'done') return is;
    if (is === 'wrong') return 'verify';
    return is === 'full' ? 'failed' : 'again';
  },
  async inspect({ sha256 }, isFresh) {
    const isRight = isFresh || (await fileSha256(PACKAGE)) === sha256;
    const failure = isRight ? 'signer' : 'verify';
    if (failure === 'signer' && installer.signerMatches(PACKAGE)) return null;
    files.remove(PACKAGE);
    return failure;
  },
  install: () => installer.open(PACKAGE),
  removeDownloads: () => {
    files.remove(PACKAGE);
    void removePartialFiles(PACKAGE);
  },
  wait: (ms) => new Promise((resolve) => setTimeout(resolve, ms)),
  now: Date.now,
  log,
};

export const updates = new AppUpdates(updatePorts);

/** Whether the app updates itself, instead of through a store. */
export const selfUpdates = installer.available;

export const useUpdates = () => useSyncExternalStore(updates.subscribe, updates.read);

/** Checks for a new version soon after the start, and when the user comes back after some hours. */
export function UpdateSync() {
  useEffect(() => {
    if (!selfUpdates) return;
    const first = setTimeout(() => updates.checkIfDue(), FIRST_CHECK_MS);
    return () => clearTimeout(first);
  }, []);
  useOnAppReturn(() => selfUpdates && updates.checkIfDue());
  return null;
}

async function latestRelease(): Promise<ReleaseRecord | null> {
  const text = await fetchText(`${PACK_SERVER}/apk/latest.json`, RECORD_MAX_BYTES);
  if (text === null) return null;
  const release = readRelease(text, { server: PACK_SERVER, verify: verifyP256Native });
  if (typeof release !== 'string') return release;
  log('update-check-refused', { why: release });
  return null;
}
