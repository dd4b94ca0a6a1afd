import { log } from '@/core/document/log';
import { fileSha256 } from './digests';
import { files } from './files';
import type { FilePath } from './files.types';
import { transfer } from './transfer';
import type { TransferEnd } from './transfer.types';

export type DownloadRequest = {
  address: string;
  /** Replaced only once the download is complete and correct. */
  to: FilePath;
  bytes: number;
  /** As hex. Without it only the size is checked. */
  sha256?: string;
};

type DownloadEnd =
  | { is: 'done'; sha256: string }
  /** After "offline" and "stopped" the next download of the same file resumes, even after a restart. */
  | { is: 'stopped' | 'offline' | 'refused' | 'full' | 'wrong'; why: string };

export type Download = {
  /** Never rejects. */
  end: Promise<DownloadEnd>;
  stop(): void;
};

const PARTS = 'cache/parts';
const SILENCE_MS = 20_000;
const TOLD_EVERY_MS = 250;

/**
 * Downloads one file, completely or not at all:
 *
 *     const { end, stop } = download({ address, to: 'documents/quran/x/1.mp3', bytes, sha256 }, showProgress);
 *     const { is } = await end;
 */
export function download(wanted: DownloadRequest, notify: (received: number) => void = () => {}): Download {
  const run = { stopped: false, stop: () => {} };
  const end = bring(wanted, throttled(notify), run)
    .catch((error): DownloadEnd => {
      log('download-failed', { to: wanted.to, why: String(error) });
      return { is: /quota|ENOSPC|no space/i.test(String(error)) ? 'full' : 'refused', why: String(error) };
    })
    .finally(() => running.delete(end));
  running.set(end, wanted.to);
  return {
    end,
    stop: () => {
      run.stopped = true;
      run.stop();
    },
  };
}

/** Deletes partial files of stopped downloads: those of one file, or of all files of a folder. */
export async function removePartialFiles(of: FilePath) {
  const begins = partialNamePrefix(of);
  // A download that is stopping still writes its last bytes.
  await Promise.all([...running].map(([end, to]) => partialNamePrefix(to).startsWith(begins) && end));
  for (const { name } of files.list(PARTS)) if (name.startsWith(begins)) files.remove(`${PARTS}/${name}`);
}

const running = new Map<Promise<DownloadEnd>, FilePath>();

type Run = { stopped: boolean; stop: () => void };

async function bring(
  wanted: DownloadRequest,
  notify: (received: number) => void,
  run: Run,
): Promise<DownloadEnd> {
  const { to, bytes, sha256 = '' } = wanted;
  const part = partialFileOf(wanted);
  const resumed = (files.size(part) ?? 0) > 0;
  if ((files.size(part) ?? 0) < bytes) {
    const end = await receive(wanted, part, notify, run);
    const beyond = end.is === 'refused' && resumed && end.why.includes('416');
    if (end.is !== 'whole' && !beyond) return end;
  }
  const size = files.size(part) ?? 0;
  const digest = size === bytes ? await fileSha256(part) : '';
  if (run.stopped) return { is: 'stopped', why: 'asked to' };
  if (size === bytes && (!sha256 || digest === sha256.toLowerCase())) {
    files.move(part, to);
    return { is: 'done', sha256: digest };
  }
  files.remove(part);
  // The first part may belong to an older version of the file.
  if (resumed) return bring(wanted, notify, run);
  const why = size === bytes ? 'sha256' : `size ${size} of ${bytes}`;
  log('download-wrong', { to, why, sha256: digest, expected: sha256 });
  return { is: 'wrong', why };
}

/** One try. Gives up if no data comes for a while, or more than `bytes`. */
async function receive(
  { address, bytes }: DownloadRequest,
  part: FilePath,
  notify: (received: number) => void,
  run: Run,
): Promise<TransferEnd> {
  if (run.stopped) return { is: 'stopped', why: 'asked to' };
  let silence: ReturnType<typeof setTimeout> | undefined;
  let silent = false;
  const listen = () => {
    clearTimeout(silence);
    silence = setTimeout(() => {
      silent = true;
      task.stop();
    }, SILENCE_MS);
  };
  let tooLong = false;
  const task = transfer(address, part, (received) => {
    listen();
    if (received > bytes) {
      tooLong = true;
      task.stop();
    } else notify(received);
  });
  run.stop = task.stop;
  listen();
  const end = await task.end;
  clearTimeout(silence);
  run.stop = () => {};
  if (run.stopped) return { is: 'stopped', why: 'asked to' };
  if (tooLong) return { is: 'whole' }; // the size check will refuse it
  return silent ? { is: 'offline', why: 'no answer' } : end;
}

const partialNamePrefix = (to: FilePath) => `${to.replaceAll('/', '.')}.`;

/** The partial file, named by its digest or size, so that a resumed download never continues another file. */
function partialFileOf({ to, bytes, sha256 }: DownloadRequest): FilePath {
  const name = partialNamePrefix(to);
  const own = `${name}${sha256?.slice(0, 16).toLowerCase() || bytes}`;
  for (const old of files.list(PARTS)) {
    if (old.name.startsWith(name) && old.name !== own) files.remove(`${PARTS}/${old.name}`);
  }
  return `${PARTS}/${own}`;
}

function throttled(notify: (received: number) => void) {
  let last = 0;
  return (received: number) => {
    if (Date.now() - last < TOLD_EVERY_MS) return;
    last = Date.now();
    notify(received);
  };
}
