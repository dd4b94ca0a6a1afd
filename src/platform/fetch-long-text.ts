import { files } from './files';
import type { FilePath } from './files.types';
import { transfer } from './transfer';

/**
 * Fetches a text of megabytes into a file, and reads it from there. On a phone that is native code, while `fetchText`
 * decodes each letter in the script engine. Null as there.
 */
export async function fetchLongText(
  address: string,
  to: FilePath,
  maxBytes: number,
  timeoutMs: number,
): Promise<string | null> {
  files.remove(to); // else it would be continued
  const task = transfer(address, to, (received) => received > maxBytes && task.stop());
  const timer = setTimeout(task.stop, timeoutMs);
  const { is } = await task.end;
  clearTimeout(timer);
  return is === 'whole' && (files.size(to) ?? 0) <= maxBytes ? files.readWhole(to) : null;
}
