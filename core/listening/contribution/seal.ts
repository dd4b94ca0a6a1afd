import { poly1305 } from '@noble/ciphers/_poly1305.js';
import { hsalsa, xsalsa20, xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import { x25519 } from '@noble/curves/ed25519.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { inPieces } from './in-pieces';

// Only the service's secret key opens what is sealed here. Not even the phone that sealed it can.

const MAGIC = Uint8Array.of(...utf8ToBytes('VLSB'), 1);
const NONCE_BYTES = 24;
const KEY_BYTES = 32;
const TAG_KEY_BYTES = 32;
const BLOCK_BYTES = 64;
const HEADER_BYTES = MAGIC.length + KEY_BYTES + NONCE_BYTES;

/** `random` must be cryptographically secure. */
export async function seal(
  bytes: Uint8Array,
  serviceKey: Uint8Array,
  random: (count: number) => Uint8Array,
  rest: () => Promise<void>,
): Promise<Uint8Array> {
  const secret = random(KEY_BYTES);
  const nonce = random(NONCE_BYTES);
  const key = boxKey(secret, serviceKey);
  // The cipher's first bytes are the key of the box's tag.
  const box = concatBytes(new Uint8Array(TAG_KEY_BYTES), bytes);
  let tag: ReturnType<typeof poly1305.create> | undefined;
  const encrypt = (piece: Uint8Array, at: number) => {
    xsalsa20(key, nonce, piece, piece, at / BLOCK_BYTES);
    if (tag) tag.update(piece);
    else tag = poly1305.create(piece.slice(0, TAG_KEY_BYTES)).update(piece.subarray(TAG_KEY_BYTES));
  };
  await inPieces(box, encrypt, rest);
  const end = tag?.digest() ?? new Uint8Array();
  return concatBytes(MAGIC, x25519.getPublicKey(secret), nonce, end, box.subarray(TAG_KEY_BYTES));
}

/** Null if it was sealed for another key, or changed on the way. */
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
