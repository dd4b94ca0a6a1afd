/** Reads a request's body. Null if it is too long; the rest is then never read. */
export async function readBody({ body }: Request, most: number): Promise<Buffer | null> {
  const pieces: Uint8Array[] = [];
  let bytes = 0;
  const reader = body?.getReader();
  for (let piece = await reader?.read(); piece?.value; piece = await reader?.read()) {
    bytes += piece.value.length;
    if (bytes > most) return null;
    pieces.push(piece.value);
  }
  return Buffer.concat(pieces);
}
