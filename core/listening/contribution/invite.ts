import { ed25519 } from '@noble/curves/ed25519.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { DAY_MS } from '@/core/numbers';
import type { ContributorInvite } from './meta';

const VERSION = 1;
const PAYLOAD_BYTES = 10;
const SIGNATURE_BYTES = 64;
const GROUP = /.{1,5}/g;

/** Without letters that look like others. */
const ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ';

export type InviteCheck =
  { ok: true; invite: ContributorInvite } | { ok: false; reason: 'bad' | 'signature' | 'expired' };

/** Checks that the code was signed with the secret half of this key, and hasn't expired. */
export function checkInvite(text: string, publicKey: Uint8Array, now: number): InviteCheck {
  const bytes = decodeBase32(text.trim().toUpperCase().replace(/^VL/, '').replace(/[-\s]/g, ''));
  if (!bytes || bytes.length < PAYLOAD_BYTES + SIGNATURE_BYTES || bytes[0] !== VERSION)
    return { ok: false, reason: 'bad' };
  const payload = bytes.slice(0, PAYLOAD_BYTES);
  const signature = bytes.slice(PAYLOAD_BYTES, PAYLOAD_BYTES + SIGNATURE_BYTES);
  if (!isSigned(signature, payload, publicKey)) return { ok: false, reason: 'signature' };
  // Valid to the end of its last day.
  const expiresAt = (payload[7] * 256 + payload[8] + 1) * DAY_MS;
  if (now >= expiresAt) return { ok: false, reason: 'expired' };
  const contributorId = bytesToHex(payload.slice(1, 7));
  return {
    ok: true,
    invite: { code: text.replace(/\s/g, ''), contributorId, expiresAt, acceptedAt: now },
  };
}

/** Makes a new code: "VL-" and groups of five. */
export function formatInviteCode(
  contributorId: string,
  lastDay: number,
  sign: (payload: Uint8Array) => Uint8Array,
) {
  const day = Math.floor(lastDay / DAY_MS);
  const payload = Uint8Array.of(VERSION, ...hexToBytes(contributorId), day >> 8, day & 255, 0);
  const text = encodeBase32(Uint8Array.of(...payload, ...sign(payload)));
  return `VL-${text.match(GROUP)?.join('-')}`;
}

/** Whether these bytes were signed with the secret half of the key. */
export function isSigned(signature: Uint8Array, message: Uint8Array, publicKey: Uint8Array): boolean {
  try {
    return ed25519.verify(signature, message, publicKey);
  } catch {
    return false; // not a signature, or not a key
  }
}

function encodeBase32(bytes: Uint8Array): string {
  const bits = Array.from(bytes, (byte) => byte.toString(2).padStart(8, '0')).join('');
  return (bits.match(GROUP) ?? []).map((five) => ALPHABET[Number.parseInt(five.padEnd(5, '0'), 2)]).join('');
}

function decodeBase32(text: string): Uint8Array | null {
  const values = [...text.replaceAll('O', '0').replace(/[IL]/g, '1')].map((each) => ALPHABET.indexOf(each));
  if (values.includes(-1)) return null;
  const bits = values.map((value) => value.toString(2).padStart(5, '0')).join('');
  return Uint8Array.from(bits.match(/.{8}/g) ?? [], (byte) => Number.parseInt(byte, 2));
}
