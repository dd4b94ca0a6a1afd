import { receive } from './request';

/**
 * A small file of no more than `most` bytes, or null when nothing good comes in time. `downloads.ts` brings large ones,
 * bit by bit.
 */
export async function fetchBytes(
  address: string,
  most: number,
  timeoutMs = 20_000,
): Promise<Uint8Array<ArrayBuffer> | null> {
  const pieces: Uint8Array[] = [];
  try {
    const { ok } = await receive(address, {}, timeoutMs, most, (piece) => pieces.push(piece));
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
