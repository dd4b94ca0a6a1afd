/** What an address answers with, or null when nothing good comes in time. */
export async function fetchText(address: string, timeoutMs = 20_000): Promise<string | null> {
  const late = new AbortController();
  const timer = setTimeout(() => late.abort(), timeoutMs);
  try {
    const answer = await fetch(address, { cache: 'no-store', signal: late.signal });
    return answer.ok ? await answer.text() : null;
  } catch {
    return null;
  } finally {
    clearTimeout(timer);
  }
}
