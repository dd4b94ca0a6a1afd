import { tar } from '@/core/listening/contribution/archive';
import { type ContributionAbout, type ContributionMeta, readMeta } from '@/core/listening/contribution/meta';
import { ContributionSender, type ContributionSendState } from '@/core/listening/contribution/sender';
import { CONTRIBUTION_SERVICE } from '@/core/text/addresses';
import { files } from '@/src/platform/files';
import { randomBytes } from '@/src/platform/random';
import { request } from '@/src/platform/request';
import { rest } from '@/src/platform/rest';
import { upload } from '@/src/platform/upload';
import { createSharedState } from '@/src/state/shared-state';
import { contributor, secretKey, serviceKey } from './contributor';
import { RECORDINGS, recordingFile } from './folder';
import { unfinishedRecordings, writeMeta } from './recorder';

export type SavedRecording = { meta: ContributionMeta; bytes: number; unanswered: boolean };

const PARTS = ['contribution.json', 'events.jsonl', 'audio.wav'] as const;
const UNANSWERED = 'upload-unanswered';

const list = createSharedState<readonly SavedRecording[]>([]);
const states = createSharedState<Readonly<Record<string, ContributionSendState | undefined>>>({});

const metaOf = (id: string) => readMeta(files.readText(recordingFile(id, 'contribution.json')));
const isUnanswered = (id: string) => files.size(recordingFile(id, UNANSWERED)) !== null;

const sending = new ContributionSender({
  service: `${CONTRIBUTION_SERVICE}/v1/contribution`,
  serviceKey: serviceKey(),
  random: randomBytes,
  now: Date.now,
  rest,
  invite: contributor.invited,
  secretKey,
  read: metaOf,
  write: writeMeta,
  isUnanswered,
  setUnanswered: (id, on) => {
    const mark = recordingFile(id, UNANSWERED);
    if (on) files.writeText(mark, new Date().toISOString());
    else files.remove(mark);
  },
  archive: async (id) => {
    const read = async (name: string) => {
      const bytes = await files.readBytes(recordingFile(id, name));
      if (!bytes) throw new Error(`${name} is missing`);
      return { name: `${id}/${name}`, bytes };
    };
    return tar(await Promise.all(PARTS.map(read)), Date.now());
  },
  remove: (id) => files.remove(`${RECORDINGS}/${id}`),
  upload,
  request: (address, method, headers) => request(address, { method, headers }),
  notify: (id, state) => {
    states.set({ ...states.read(), [id]: state ?? undefined });
    if (!state || state.kind === 'sent' || state.kind === 'failed') recordings.look();
  },
});

/** The recordings of checks on this phone, the newest first. */
export const recordings = {
  use: list.use,
  useState: (id: string) => states.use((all) => all[id] ?? null),
  look: () => {
    const found: SavedRecording[] = [];
    for (const { name: id, folder } of files.list(RECORDINGS)) {
      if (!folder || unfinishedRecordings.has(id)) continue;
      const inside = files.list(`${RECORDINGS}/${id}`);
      // The app was closed while this was recorded: it can't be played.
      if (!inside.some(({ name }) => name === PARTS[0])) files.remove(`${RECORDINGS}/${id}`);
      const meta = metaOf(id);
      const bytes = inside.reduce((sum, entry) => sum + entry.bytes, 0);
      if (meta) found.push({ meta, bytes, unanswered: !meta.sent && isUnanswered(id) });
    }
    list.set(found.sort((a, b) => b.meta.createdAt.localeCompare(a.meta.createdAt)));
  },
  updateContributionAbout: (meta: ContributionMeta, about: Partial<ContributionAbout>) => {
    writeMeta({ ...meta, about: { ...meta.about, ...about } });
    recordings.look();
  },
  recordingUri: (id: string) => files.address(recordingFile(id, PARTS[2])),
  sendContribution: (id: string) => sending.sendContribution(id),
  deleteContribution: (id: string) => sending.deleteContribution(id),
};
