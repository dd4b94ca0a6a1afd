import { DownloadTask, type DownloadTaskOptions, File } from 'expo-file-system';
import { files } from './files';
import type { Transfer, TransferEnd } from './transfer.types';

export const transfer = ((address, part, notify) => {
  const had = files.size(part) ?? 0;
  if (!had) files.writeText(part, ''); // creates its folder
  const target = new File(files.address(part));
  const options: DownloadTaskOptions = { onProgress: ({ bytesWritten }) => notify(bytesWritten) };
  const task = had
    ? DownloadTask.fromSavable(
        { url: address, fileUri: target.uri, isDirectory: false, resumeData: `${had}` },
        options,
      )
    : new DownloadTask(address, target, options);
  const work = had ? task.resumeAsync() : task.downloadAsync();
  return {
    end: work
      .then((file): TransferEnd => (file ? { is: 'whole' } : { is: 'stopped', why: 'paused' }), failed)
      .finally(() => task.release()),
    // Pauses, because `end` might never resolve after a cancel.
    stop: () => task.state === 'active' && task.pause(),
  };
}) satisfies Transfer;

function failed(error: unknown): TransferEnd {
  const why = String(error);
  if (/HTTP \d+/.test(why)) return { is: 'refused', why };
  return { is: /ENOSPC|no space left/i.test(why) ? 'full' : 'offline', why };
}
