import { p256 } from '@noble/curves/nist.js';
import { sha256 as ownSha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { log } from '@/core/document/log';
import { files } from './files';
import type { FilePath } from './files.types';
import { sha256 } from './sha256';
import { updateNative } from './update-native';

/** Longer files, such as recordings of surahs, are read in pieces. */
const WHOLE_MAX_BYTES = 32 * 1024 * 1024;
/** Large enough for speed, small enough to handle a tap between two pieces. */
const PIECE_BYTES = 256 * 1024;

/** The length of the uncompressed point, which ends a SubjectPublicKeyInfo. */
const POINT_BYTES = 65;

/** Lower-case hex. */
export const bytesSha256 = async (bytes: Uint8Array<ArrayBuffer>): Promise<string> =>
  bytesToHex(new Uint8Array(await sha256(bytes)));

/** Lower-case hex, or "" if the file can't be read. */
export async function fileSha256(path: FilePath): Promise<string> {
  try {
    if (updateNative?.sha256Async) return await updateNative.sha256Async(files.address(path));
    const size = files.size(path);
    if (size === null) return '';
    if (size <= WHOLE_MAX_BYTES) return await bytesSha256((await files.readBytes(path)) ?? new Uint8Array());
    const digest = ownSha256.create();
    for (let from = 0; from < size; from += PIECE_BYTES) {
      digest.update(await files.readPart(path, from, PIECE_BYTES));
    }
    return bytesToHex(digest.digest());
  } catch (error) {
    log('file-digest-error', `${path} ${error}`);
    return '';
  }
}

/** Whether the key signed the text: a DER signature and a SubjectPublicKeyInfo, both as base64. */
export function verifyP256Native(message: string, signature: string, publicKey: string): boolean {
  try {
    if (updateNative?.verifyP256) return updateNative.verifyP256(message, signature, publicKey) === true;
    const point = fromBase64(publicKey).slice(-POINT_BYTES);
    return p256.verify(fromBase64(signature), utf8ToBytes(message), point, { format: 'der', lowS: false });
  } catch {
    return false; // not a signature, or not a key
  }
}

const fromBase64 = (text: string) => Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
