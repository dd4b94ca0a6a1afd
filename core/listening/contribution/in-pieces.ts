/** Small enough that a tap is handled between two pieces; a multiple of 64, as ciphers need. */
const PIECE_BYTES = 32 * 1024;

/** Runs `work` on many bytes piece by piece, with a pause after each so that the screen responds. */
export async function inPieces(
  bytes: Uint8Array,
  work: (piece: Uint8Array, at: number) => void,
  rest: () => Promise<void>,
) {
  for (let at = 0; at < bytes.length; at += PIECE_BYTES) {
    work(bytes.subarray(at, at + PIECE_BYTES), at);
    await rest();
  }
}
