import { blobUrl, manifestUrl } from '@/core/content/manifest';
import { isRunning, PackDownloads, type PackProgress } from '@/core/content/pack-downloads';
import { type PackFiles, type PackStore, packFiles, unlistedVoiceName } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';
import type { DownloadControls } from '@/core/content/wifi-gate';
import { log } from '@/core/document/log';
import { PACK_SERVER } from '@/core/text/addresses';
import { download, removePartialFiles } from '@/src/platform/downloads';
import { files } from '@/src/platform/files';
import type { FilePath } from '@/src/platform/files.types';
import { fetchJson } from '@/src/platform/request';
import { createPersistedState } from '@/src/state/persisted-state';
import { addedTables } from './catalog';

// The voices of the Quran on this phone: which files are there, and their downloads.

const ANSWER_MS = 15_000;
/** Five times the size of a real list. */
const LIST_MAX_BYTES = 64_000;

const VOICES = 'documents/quran';
export const recitationDir = (pack: string): FilePath => `${VOICES}/${pack}`;

/** Caches the file names of each folder, since a list of voices checks hundreds of files at each render. */
const names = new Map<string, Set<string>>();

function namesOf(pack: string) {
  const known = names.get(pack) ?? new Set(files.list(recitationDir(pack)).map(({ name }) => name));
  names.set(pack, known);
  return known;
}

const store: PackStore = {
  has: (pack, name) => namesOf(pack).has(name),
  url: (pack, name) => files.address(`${recitationDir(pack)}/${name}`),
};

/** A voice's files on this phone. No voice is inside the app. */
export const voiceFiles = (pack: QuranPack): PackFiles =>
  packFiles({ ...pack, location: 'download', bundled: [] }, store);

export type UnlistedVoice = { id: string; voice: string; have: number; bytesOnPhone: number };

/** Voices that are no longer offered, but still have files on this phone. */
export const unlistedVoices = (offered: readonly QuranPack[]): UnlistedVoice[] =>
  files
    .list(VOICES)
    .filter(({ folder, name }) => folder && !offered.some(({ id }) => id === name))
    .map(({ name: id }) => {
      const here = files.list(recitationDir(id));
      const have = here.filter(({ name }) => /\d\./.test(name)).length;
      return {
        id,
        voice: unlistedVoiceName(id),
        have,
        bytesOnPhone: here.reduce((sum, { bytes }) => sum + bytes, 0),
      };
    })
    .filter(({ bytesOnPhone }) => bytesOnPhone > 0);

type Voices = {
  /** The download of each voice, by its id. */
  progress: Readonly<Record<string, PackProgress | undefined>>;
  /** Increases whenever a file was added or removed. */
  storeVersion: number;
};

/** `voices.use(({ progress }) => progress[id])`. To re-render after `hasVoiceFile` changes, select `storeVersion`. */
export const voices = createPersistedState<Voices>({
  load: () => ({ progress: {}, storeVersion: 0 }),
  blank: () => ({ progress: {}, storeVersion: 0 }),
  save: () => true, // only in memory
});

export const hasVoiceFile = store.has;

const changed = () => voices.update((now) => ({ ...now, storeVersion: now.storeVersion + 1 }));

/** Call this after files were added without `voiceDownloads`. */
export function rescan() {
  names.clear();
  changed();
}

/** Downloads voices: `start(pack)`, `cancel(id)`, `remove(pack)`. */
export const voiceDownloads = new PackDownloads({
  ask: (pack) => {
    // A catalog's voice can't be played without its timings, which are missed when the phone is offline.
    void addedTables.cues(pack);
    void addedTables.words(pack);
    return fetchJson(manifestUrl(PACK_SERVER, pack), LIST_MAX_BYTES, ANSWER_MS);
  },
  has: store.has,
  get: (pack, { name, bytes, sha256 }, notify) => {
    const address = blobUrl(PACK_SERVER, pack, name);
    const { end, stop } = download({ address, to: `${recitationDir(pack)}/${name}`, bytes, sha256 }, notify);
    const landed = end.then((how) => {
      if (how.is === 'done') {
        namesOf(pack).add(name);
        changed();
      }
      return how;
    });
    return { end: landed, stop };
  },
  remove: (pack) => {
    files.remove(recitationDir(pack));
    void removePartialFiles(recitationDir(pack));
    names.delete(pack);
    changed();
  },
  forget: (pack, name) => {
    namesOf(pack).delete(name);
    changed();
  },
  room: () => files.room().catch(() => null),
  log,
  notify: (progress) =>
    void voices.update((now) => ({ ...now, progress: { ...now.progress, [progress.pack]: progress } })),
});

/** Lets the Wi-Fi gate start and stop the download of a whole voice. A surah that is played comes over any network. */
export const voiceControls = (pack: QuranPack): DownloadControls => ({
  running: () => {
    const progress = voiceDownloads.progress(pack.id);
    return progress.whole && (isRunning(progress) || progress.status === 'offline');
  },
  start: () => voiceDownloads.start(pack),
  stop: () => voiceDownloads.cancel(pack.id),
});

/** The Wi-Fi gate's id for the download of a voice. */
export const voiceKey = (id: string) => `pack:${id}`;
