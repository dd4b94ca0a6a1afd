import type { JsonAnswer } from '@/core/masjid/record';

/** A service that is silent for so long won't answer. */
const PATIENCE_MS = 30_000;
/** No answer of a service is longer; parsing more would hold up the app. */
const LENGTH_MAX = 2_000_000;

/** A request that no cache answers, given up after a while. */
export async function request(address: string, options: RequestInit = {}, withinMs = PATIENCE_MS) {
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), withinMs);
  try {
    const answer = await fetch(address, { cache: 'no-store', ...options, signal: patience.signal });
    return { ok: answer.ok, status: answer.status, text: await answer.text() };
  } finally {
    clearTimeout(timer);
  }
}

/** Asks a service for JSON. It never rejects: what went wrong is told in the answer. */
export async function getJson(address: string): Promise<JsonAnswer> {
  try {
    const { ok, status, text } = await request(address);
    const body = text.length > LENGTH_MAX ? undefined : parsed(text);
    return ok ? { body } : { body, error: `HTTP ${status}` };
  } catch (error) {
    return { body: undefined, error: String(error) };
  }
}

/** Undefined for what is no JSON. */
export function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
