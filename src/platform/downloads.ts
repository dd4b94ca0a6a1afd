import { log } from '@/core/document/log';
import { fileSha256 } from './digests';
import { files } from './files';
import type { FilePath } from './files.types';
import { transfer } from './transfer';
import type { TransferEnd } from './transfer.types';

export type Wanted = {
  address: string;
  /** Where the file lies once it is whole and right; until then whatever was there stays. */
  to: FilePath;
  bytes: number;
  /** As hex; without it the size alone decides. */
  sha256?: string;
};

type DownloadEnd =
  | { is: 'done'; sha256: string }
  /** "offline" and "stopped" go on where they were when the same file is wanted again, even after a restart. */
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
 * Brings one file, as a whole or not at all:
 *
 *     const { end, stop } = download({ address, to: 'documents/quran/x/1.mp3', bytes, sha256 }, showProgress);
 *     const { is } = await end;
 */
export function download(wanted: Wanted, notify: (received: number) => void = () => {}): Download {
  const run = { stopped: false, stop: () => {} };
  const end = bring(wanted, told(notify), run)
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

/** Throws away what has come of a file, or of all files of a folder, whose downloads have been stopped. */
export async function removeParts(of: FilePath) {
  const begins = partName(of);
  // A download that is being stopped still writes down its last bytes.
  await Promise.all([...running].map(([end, to]) => partName(to).startsWith(begins) && end));
  for (const { name } of files.list(PARTS)) if (name.startsWith(begins)) files.remove(`${PARTS}/${name}`);
}

const running = new Map<Promise<DownloadEnd>, FilePath>();

type Run = { stopped: boolean; stop: () => void };

async function bring(wanted: Wanted, notify: (received: number) => void, run: Run): Promise<DownloadEnd> {
  const { to, bytes, sha256 = '' } = wanted;
  const part = partOf(wanted);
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
  // Its first half may have come from an older file of that name.
  if (resumed) return bring(wanted, notify, run);
  const why = size === bytes ? 'sha256' : `size ${size} of ${bytes}`;
  log('download-wrong', { to, why, sha256: digest, expected: sha256 });
  return { is: 'wrong', why };
}

/** One try, given up when nothing comes for a while, or more than there should be. */
async function receive(
  { address, bytes }: Wanted,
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
  if (tooLong) return { is: 'whole' }; // its size will be looked at
  return silent ? { is: 'offline', why: 'no answer' } : end;
}

const partName = (to: FilePath) => `${to.replaceAll('/', '.')}.`;

/** Named by what it will be, so that nothing goes on in the middle of another file. */
function partOf({ to, bytes, sha256 }: Wanted): FilePath {
  const name = partName(to);
  const own = `${name}${sha256?.slice(0, 16).toLowerCase() || bytes}`;
  for (const old of files.list(PARTS)) {
    if (old.name.startsWith(name) && old.name !== own) files.remove(`${PARTS}/${old.name}`);
  }
  return `${PARTS}/${own}`;
}

function told(notify: (received: number) => void) {
  let last = 0;
  return (received: number) => {
    if (Date.now() - last < TOLD_EVERY_MS) return;
    last = Date.now();
    notify(received);
  };
}
