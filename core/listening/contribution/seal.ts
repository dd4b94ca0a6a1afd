import { hsalsa, xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import { x25519 } from '@noble/curves/ed25519.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';

// Only who holds the service's secret key can open what is sealed here; not even the phone that sealed it.

const MAGIC = Uint8Array.of(...utf8ToBytes('VLSB'), 1);
const NONCE_BYTES = 24;
const KEY_BYTES = 32;
const HEADER_BYTES = MAGIC.length + KEY_BYTES + NONCE_BYTES;

/** `random` gives bytes that nobody can guess. */
export function seal(bytes: Uint8Array, serviceKey: Uint8Array, random: (count: number) => Uint8Array) {
  const secret = random(KEY_BYTES);
  const nonce = random(NONCE_BYTES);
  const box = xsalsa20poly1305(boxKey(secret, serviceKey), nonce).encrypt(bytes);
  return concatBytes(MAGIC, x25519.getPublicKey(secret), nonce, box);
}

/** Null for what was sealed for somebody else, or changed on the way. */
export function unseal(sealed: Uint8Array, serviceSecret: Uint8Array): Uint8Array | null {
  if (!MAGIC.every((byte, at) => sealed[at] === byte)) return null;
  const sender = sealed.slice(MAGIC.length, MAGIC.length + KEY_BYTES);
  const nonce = sealed.slice(MAGIC.length + KEY_BYTES, HEADER_BYTES);
  try {
    return xsalsa20poly1305(boxKey(serviceSecret, sender), nonce).decrypt(sealed.slice(HEADER_BYTES));
  } catch {
    return null;
  }
}

/** The key that both sides of a NaCl box come to. */
export function boxKey(secret: Uint8Array, other: Uint8Array): Uint8Array {
  const words = (bytes: Uint8Array) => new Uint32Array(bytes.slice().buffer);
  const key = new Uint32Array(8);
  hsalsa(
    words(utf8ToBytes('expand 32-byte k')),
    words(x25519.getSharedSecret(secret, other)),
    new Uint32Array(4),
    key,
  );
  return new Uint8Array(key.buffer);
}
