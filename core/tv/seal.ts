import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { isRecord, parseJson } from '@/core/json';
import { HOUR_MS } from '@/core/numbers';
import type { RemoteMessage } from './messages';
import type { TvPairing } from './pairing';

// Every message is signed with the pairing's secret. It is valid for three days and accepted once.

export type RemoteEnvelope = { v: 1; tv: string; id: string; at: number; body: string; sig: string };

type Key = Pick<TvPairing, 'tv' | 'secret'>;

const MESSAGE_WINDOW_MS = 72 * HOUR_MS;
const SEEN_KEPT = 500;

export function seal(key: Key, message: RemoteMessage, at: number, id = messageId()): RemoteEnvelope {
  const body = JSON.stringify(message);
  return { v: 1, tv: key.tv, id, at, body, sig: signature(key, id, at, body) };
}

type Unsealed =
  | { ok: true; id: string; body: unknown }
  | { ok: false; error: 'shape' | 'tv' | 'signature' | 'time' | 'replay' };

/** `seen` holds the latest 500 ids that were accepted. The caller keeps it for the next message. */
export function unseal(key: Key, raw: unknown, now: number, seen?: Set<string>): Unsealed {
  const refused = (error: Extract<Unsealed, { ok: false }>['error']) => ({ ok: false, error }) as const;
  const envelope = typeof raw === 'string' ? parseJson(raw) : raw;
  if (!isEnvelope(envelope)) return refused('shape');
  const { tv, id, at, body, sig } = envelope;
  if (tv !== key.tv) return refused('tv');
  if (!sameHex(signature(key, id, at, body), sig)) return refused('signature');
  if (Math.abs(now - at) > MESSAGE_WINDOW_MS) return refused('time');
  if (seen?.has(id)) return refused('replay');
  if (seen) {
    seen.add(id);
    if (seen.size > SEEN_KEPT) seen.delete(seen.values().next().value as string);
  }
  const message = parseJson(body);
  return message === undefined ? refused('shape') : { ok: true, id, body: message };
}

export const messageId = (random = Math.random) =>
  Array.from({ length: 16 }, () => Math.floor(random() * 16).toString(16)).join('');

/** Identifies a settings document. The phone and the TV get the same for the same document. */
export const settingsRevision = (settings: unknown) => sha256Hex(JSON.stringify(settings)).slice(0, 16);

/** Signs requests to the mailbox, which never learns the secret itself. */
export const mailboxKey = ({ tv, secret }: Key) => hmacSha256Hex(secret, `mailbox|${tv}`);

export const mailboxSig = (
  key: string,
  operation: 'state' | 'send' | 'cancel',
  tv: string,
  at: number,
  body: string,
) => hmacSha256Hex(key, `${operation}|${tv}|${at}|${body}`);

/** Takes the same time wherever the texts differ, so that a signature can't be guessed from it. */
export function sameHex(a: string, b: string): boolean {
  if (a.length !== b.length) return false;
  let difference = 0;
  for (let at = 0; at < a.length; at += 1) difference |= a.charCodeAt(at) ^ b.charCodeAt(at);
  return difference === 0;
}

const signature = ({ tv, secret }: Key, id: string, at: number, body: string) =>
  hmacSha256Hex(secret, `${tv}|${id}|${at}|${body}`);

const sha256Hex = (text: string) => bytesToHex(sha256(utf8(text)));

const hmacSha256Hex = (key: string, text: string) => bytesToHex(hmac(sha256, utf8(key), utf8(text)));

/** Encodes a lone surrogate as its own three bytes, where `TextEncoder` would replace it. */
function utf8(text: string): Uint8Array {
  const bytes: number[] = [];
  for (const letter of text) {
    const code = letter.codePointAt(0) as number;
    if (code < 0x80) bytes.push(code);
    else if (code < 0x800) bytes.push(0xc0 | (code >> 6), tail(code));
    else if (code < 0x10000) bytes.push(0xe0 | (code >> 12), tail(code >> 6), tail(code));
    else bytes.push(0xf0 | (code >> 18), tail(code >> 12), tail(code >> 6), tail(code));
  }
  return Uint8Array.from(bytes);
}

const tail = (code: number) => 0x80 | (code & 0x3f);

function isEnvelope(value: unknown): value is RemoteEnvelope {
  if (!isRecord(value)) return false;
  const { v, id, at, body, sig } = value;
  return v === 1 && typeof at === 'number' && [id, body, sig].every((text) => typeof text === 'string');
}
