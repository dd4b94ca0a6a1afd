import { files } from './files';
import type { Transfer, TransferEnd } from './transfer.types';

/** Saves after so many bytes: closing the page loses at most as much. */
const SAVED_EVERY = 8 * 1024 * 1024;

export const transfer = ((address, part, notify) => {
  const stopped = new AbortController();
  const { signal } = stopped;
  return {
    end: bring(address, part, notify, signal).catch((error): TransferEnd => {
      if (signal.aborted) return { is: 'stopped', why: 'aborted' };
      return { is: error.name === 'QuotaExceededError' ? 'full' : 'offline', why: String(error) };
    }),
    stop: () => stopped.abort(),
  };
}) satisfies Transfer;

async function bring(
  address: string,
  part: Parameters<Transfer>[1],
  notify: (received: number) => void,
  signal: AbortSignal,
): Promise<TransferEnd> {
  const had = files.size(part) ?? 0;
  const headers = had ? { range: `bytes=${had}-` } : undefined;
  const answer = await fetch(address, { cache: 'no-store', headers, signal });
  if (!answer.ok || !answer.body) return { is: 'refused', why: `HTTP ${answer.status}` };

  const goesOn = answer.status === 206;
  const pieces = goesOn ? [(await files.readBytes(part)) ?? new Uint8Array()] : [];
  let received = goesOn ? had : 0;
  let saved = received;
  const save = async () => {
    saved = received;
    await files.writeBytes(part, new Uint8Array(await new Blob(pieces).arrayBuffer()));
  };
  const reader = answer.body.getReader();
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
      pieces.push(piece.value);
      received += piece.value.length;
      notify(received);
      signal.throwIfAborted();
      if (received - saved >= SAVED_EVERY) await save();
    }
  } finally {
    await save();
  }
  return { is: 'whole' };
}
