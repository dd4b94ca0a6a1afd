import { log } from '@/core/document/log';
import { parseJson } from '@/core/json';
import type { JsonAnswer } from '@/core/masjid/record';

const PATIENCE_MS = 30_000;
/** No real answer is longer. Parsing more would block the app. */
const LENGTH_MAX = 1_000_000;
/** The phone's `fetch` ignores `cache`, but not this. A browser would first ask other servers to allow the header. */
const UNCACHED = typeof document === 'undefined' && { 'Cache-Control': 'no-store' };

/** Fetches without caches. Rejects after a timeout; an answer of more than `maxBytes` bytes counts as failed. */
export async function request(
  address: string,
  options: RequestInit = {},
  withinMs = PATIENCE_MS,
  maxBytes = LENGTH_MAX,
) {
  const decoder = new TextDecoder();
  let text = '';
  const take = (piece: Uint8Array) => {
    text += decoder.decode(piece, { stream: true });
  };
  const { ok, status } = await readInChunks(address, options, withinMs, maxBytes, take);
  return { ok, status, text: text + decoder.decode() };
}

/** Reads an answer in pieces, and gives up after `maxBytes` bytes: a server could send data without end. */
export async function readInChunks(
  address: string,
  options: RequestInit,
  withinMs: number,
  maxBytes: number,
  take: (piece: Uint8Array<ArrayBuffer>) => void,
): Promise<{ ok: boolean; status: number }> {
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), withinMs);
  try {
    const { ok, status, body } = await fetch(address, {
      cache: 'no-store',
      ...options,
      headers: { ...UNCACHED, ...(options.headers as Record<string, string>) },
      signal: patience.signal,
    });
    const reader = body?.getReader();
    let length = 0;
    for (let piece = await reader?.read(); piece && !piece.done; piece = await reader?.read()) {
      length += piece.value.length;
      if (length > maxBytes) {
        patience.abort();
        log('answer-too-long', { address: address.replace(/\?.*/, ''), most: maxBytes });
        return { ok: false, status };
      }
      take(piece.value);
    }
    return { ok, status };
  } finally {
    clearTimeout(timer);
  }
}

/** Fetches JSON. Never rejects: `error` tells what went wrong. */
export async function getJson(address: string): Promise<JsonAnswer> {
  try {
    const { ok, status, text } = await request(address);
    return ok ? { body: parseJson(text) } : { body: parseJson(text), error: `HTTP ${status}` };
  } catch (error) {
    return { body: undefined, error: String(error) };
  }
}

/** Fetches JSON. Undefined for any other answer; rejects if there is none. */
export async function fetchJson(address: string, maxBytes: number, withinMs?: number): Promise<unknown> {
  const { ok, text } = await request(address, {}, withinMs, maxBytes);
  return ok ? parseJson(text) : undefined;
}
