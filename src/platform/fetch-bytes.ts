import { readInChunks } from './request';

const TIMEOUT_MS = 20_000;

/**
 * Fetches a small file. Null if that fails, takes too long, or gives more than `maxBytes` bytes. For large files use
 * `downloads.ts`.
 */
export async function fetchBytes(address: string, maxBytes: number): Promise<Uint8Array<ArrayBuffer> | null> {
  const pieces: Uint8Array[] = [];
  try {
    const { ok } = await readInChunks(address, {}, TIMEOUT_MS, maxBytes, (piece) => pieces.push(piece));
    return ok ? joined(pieces) : null;
  } catch {
    return null;
  }
}

function joined(pieces: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(pieces.reduce((sum, { length }) => sum + length, 0));
  let at = 0;
  for (const piece of pieces) {
    whole.set(piece, at);
    at += piece.length;
  }
  return whole;
}
