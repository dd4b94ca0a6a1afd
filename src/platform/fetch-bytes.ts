/** A small file, or null when nothing good comes in time. `downloads.ts` brings large ones, bit by bit. */
export async function fetchBytes(
  address: string,
  timeoutMs = 20_000,
): Promise<Uint8Array<ArrayBuffer> | null> {
  const late = new AbortController();
  const timer = setTimeout(() => late.abort(), timeoutMs);
  try {
    const answer = await fetch(address, { cache: 'no-store', signal: late.signal });
    return answer.ok ? new Uint8Array(await answer.arrayBuffer()) : null;
  } catch {
    return null;
  } finally {
    clearTimeout(timer);
  }
}
