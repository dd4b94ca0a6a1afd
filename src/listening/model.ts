import { useEffect } from 'react';
import { MODEL_VERSION, ModelFiles, type ModelState, UNKNOWN_MODEL } from '@/core/listening/model';
import { PACK_SERVER } from '@/core/text/addresses';
import { useIsWaitingForWifi, wifiGate } from '@/src/content/wifi-gate';
import { download, removePartialFiles } from '@/src/platform/downloads';
import { files } from '@/src/platform/files';
import type { FilePath } from '@/src/platform/files.types';
import { fetchJson } from '@/src/platform/request';
import { createSharedState } from '@/src/state/shared-state';

const VERSIONS = 'documents/listener';
const FOLDER = `${VERSIONS}/sorune-${MODEL_VERSION}` as const;
const SERVER = `${PACK_SERVER}/models/sorune/${MODEL_VERSION}`;
const LIST_MAX_BYTES = 16_000;
/** The download's id at the Wi-Fi gate. */
export const MODEL_ID = 'model';

export const modelFile = (name: string): FilePath => `${FOLDER}/${name}`;

const state = createSharedState<ModelState>(UNKNOWN_MODEL);

export const modelFiles = new ModelFiles({
  fetchManifest: () => fetchJson(`${SERVER}/manifest.json`, LIST_MAX_BYTES),
  size: (name) => files.size(modelFile(name)),
  download: ({ name, ...file }, notify) =>
    download({ ...file, address: `${SERVER}/${name}`, to: modelFile(name) }, notify),
  remove: () => {
    files.remove(FOLDER);
    void removePartialFiles(FOLDER);
  },
  removeOld: () => {
    const folders = files.list(VERSIONS).map(({ name }) => `${VERSIONS}/${name}` as const);
    for (const folder of folders) if (folder !== FOLDER) files.remove(folder);
  },
  wait: (ms) => new Promise((done) => setTimeout(done, ms)),
  notify: state.set,
});

const controls = {
  running: modelFiles.running,
  start: () => void modelFiles.start(),
  stop: () => modelFiles.stop(),
};

/** Whether the listening model is on the phone, and the progress of its download. */
export function useListenerModel(): ModelState & { waitingWifi: boolean } {
  useEffect(() => void modelFiles.check(), []);
  return { ...state.use(), waitingWifi: useIsWaitingForWifi(MODEL_ID) };
}

/** Downloads the model. Asks first without Wi-Fi; if it already waits for Wi-Fi, it starts at once. */
export async function getModel() {
  const before = state.read().phase;
  const waits = wifiGate.isWaiting(MODEL_ID);
  if (before === 'checking' || before === 'offline') await modelFiles.check();
  const { phase, missingBytes } = state.read();
  if ((before === 'offline' && !waits) || phase === 'offline') return;
  wifiGate.onTap(waits ? 'now' : 'get', MODEL_ID, missingBytes, controls);
}
