import * as v from 'valibot';
import { parseJson } from '@/core/json';

/** A catalog as it is served: the payload's text, and a signature over that very text. */
export type CatalogEnvelope = v.InferOutput<typeof envelopeForm>;

/** Public keys by their id, each a SubjectPublicKeyInfo as base64. An empty one is no key. */
export type CatalogKeys = Readonly<Record<string, string>>;

/** Whoever holds the other half of such a key may add content to the app. */
export const CATALOG_KEYS: CatalogKeys = { c1: require('../../data/built/keys.json').catalog };

/** Both numbers of a signature, 32 bytes each. */
const NUMBER_BYTES = 32;

/** Words in small letters, joined by single hyphens. */
export const idText = v.pipe(v.string(), v.maxLength(64), v.regex(/^[a-z0-9]+(-[a-z0-9]+)*$/));

const envelopeForm = v.object({
  keyId: idText,
  signature: v.pipe(
    v.string(),
    v.check((text) => catalogSignatureBytes(text) !== undefined),
  ),
  payload: v.pipe(v.string(), v.nonEmpty()),
});

/** The envelope with the key that must have signed it. Nothing of the payload is read yet. */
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

/** The signature in the form that checks of signatures take, as base64. */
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

/** Only the one proper way to write the bytes counts: with its padding, and without white space. */
export function base64ToBytes(text: string): Uint8Array | undefined {
  try {
    const bytes = atob(text);
    if (btoa(bytes) !== text) return undefined;
    return Uint8Array.from(bytes, (character) => character.charCodeAt(0));
  } catch {
    return undefined;
  }
}

/** Without needless zeros in front, but with one where the number would else read as negative. */
function derInteger(bytes: Uint8Array): number[] {
  const first = bytes.findIndex((byte) => byte !== 0);
  const number = [...bytes.slice(first < 0 ? -1 : first)];
  if (number[0] >= 0x80) number.unshift(0);
  return [0x02, number.length, ...number];
}
