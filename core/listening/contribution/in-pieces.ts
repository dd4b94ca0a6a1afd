/** Short enough for a tap to get through between two; ciphers want whole blocks of 64. */
const PIECE_BYTES = 32 * 1024;

/** Works through many bytes, and rests after each piece so that the screen stays alive. */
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
