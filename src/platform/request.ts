import { log } from '@/core/document/log';
import { parseJson } from '@/core/json';
import type { JsonAnswer } from '@/core/masjid/record';

/** A service that is silent for so long won't answer. */
const PATIENCE_MS = 30_000;
/** No answer of a service is longer; parsing more would hold up the app. */
const LENGTH_MAX = 1_000_000;

/** A request that no cache answers, given up after a while. What is longer than `most` bytes counts as no good answer. */
export async function request(
  address: string,
  options: RequestInit = {},
  withinMs = PATIENCE_MS,
  most = LENGTH_MAX,
) {
  const decoder = new TextDecoder();
  let text = '';
  const take = (piece: Uint8Array) => {
    text += decoder.decode(piece, { stream: true });
  };
  const { ok, status } = await receive(address, options, withinMs, most, take);
  return { ok, status, text: text + decoder.decode() };
}

/** Hands on an answer piece by piece: a server may never come to an end, and no phone could hold what it sends. */
export async function receive(
  address: string,
  options: RequestInit,
  withinMs: number,
  most: number,
  take: (piece: Uint8Array<ArrayBuffer>) => void,
): Promise<{ ok: boolean; status: number }> {
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), withinMs);
  try {
    const { ok, status, body } = await fetch(address, {
      cache: 'no-store',
      ...options,
      signal: patience.signal,
    });
    const reader = body?.getReader();
    let length = 0;
    for (let piece = await reader?.read(); piece && !piece.done; piece = await reader?.read()) {
      length += piece.value.length;
      if (length > most) {
        patience.abort();
        log('answer-too-long', { address: address.replace(/\?.*/, ''), most });
        return { ok: false, status };
      }
      take(piece.value);
    }
    return { ok, status };
  } finally {
    clearTimeout(timer);
  }
}

/** Asks a service for JSON. It never rejects: what went wrong is told in the answer. */
export async function getJson(address: string): Promise<JsonAnswer> {
  try {
    const { ok, status, text } = await request(address);
    return ok ? { body: parseJson(text) } : { body: parseJson(text), error: `HTTP ${status}` };
  } catch (error) {
    return { body: undefined, error: String(error) };
  }
}

/** The JSON that a server has at an address, undefined for any other answer. It rejects when none comes. */
export async function askJson(address: string, most: number, withinMs?: number): Promise<unknown> {
  const { ok, text } = await request(address, {}, withinMs, most);
  return ok ? parseJson(text) : undefined;
}
