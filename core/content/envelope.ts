import * as v from 'valibot';
import { parseJson } from '@/core/json';

// Prepares the check of a catalog's signature.

/** A catalog as the server sends it: the payload as text, and the signature of that text. */
export type CatalogEnvelope = v.InferOutput<typeof envelopeForm>;

/** Public keys by id, each a SubjectPublicKeyInfo as base64, or "" if there is none. */
export type CatalogKeys = Readonly<Record<string, string>>;

/** The app accepts catalogs signed with these keys' private halves. */
export const CATALOG_KEYS: CatalogKeys = { c1: require('../../data/built/keys.json').catalog };

/** The length of each of a signature's two numbers. */
const NUMBER_BYTES = 32;

/** Lower-case words joined by single hyphens. */
export const idText = v.pipe(v.string(), v.maxLength(64), v.regex(/^[a-z0-9]+(-[a-z0-9]+)*$/));

const envelopeForm = v.object({
  keyId: idText,
  signature: v.pipe(
    v.string(),
    v.check((text) => catalogSignatureBytes(text) !== undefined),
  ),
  payload: v.pipe(v.string(), v.nonEmpty()),
});

/** Reads the envelope and finds the key that must have signed it. The payload is still unchecked. */
export function catalogToVerify(
  text: string,
  keys = CATALOG_KEYS,
): { envelope: CatalogEnvelope; key: string } | { refused: 'envelope' | 'key' } {
  const read = v.safeParse(envelopeForm, parseJson(text));
  if (!read.success) return { refused: 'envelope' };
  const envelope = read.output;
  const key = Object.hasOwn(keys, envelope.keyId) && keys[envelope.keyId];
  return key ? { envelope, key } : { refused: 'key' };
}

/** The signature in DER form as base64, as the phone's check wants it. */
export function catalogSignatureDer(signature: string): string | undefined {
  const bytes = catalogSignatureBytes(signature);
  if (!bytes) return undefined;
  const numbers = [bytes.slice(0, NUMBER_BYTES), bytes.slice(NUMBER_BYTES)].flatMap(derInteger);
  return btoa(String.fromCharCode(0x30, numbers.length, ...numbers));
}

export function catalogSignatureBytes(signature: string): Uint8Array | undefined {
  const bytes = base64ToBytes(signature);
  return bytes?.length === 2 * NUMBER_BYTES ? bytes : undefined;
}

/** Undefined unless the text is exactly how `btoa` writes these bytes. */
export function base64ToBytes(text: string): Uint8Array | undefined {
  try {
    const bytes = atob(text);
    if (btoa(bytes) !== text) return undefined;
    return Uint8Array.from(bytes, (character) => character.charCodeAt(0));
  } catch {
    return undefined;
  }
}

/** Drops leading zeros, but keeps one if the number would otherwise read as negative. */
function derInteger(bytes: Uint8Array): number[] {
  const first = bytes.findIndex((byte) => byte !== 0);
  const number = [...bytes.slice(first < 0 ? -1 : first)];
  if (number[0] >= 0x80) number.unshift(0);
  return [0x02, number.length, ...number];
}
