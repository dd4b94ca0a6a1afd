import { sha256 as ownSha256 } from '@noble/hashes/sha2.js';
import type { Sha256 } from './sha256.types';

/** Falls back to JavaScript on a page without HTTPS, where the browser hides its own. */
export const sha256 = (async (bytes) =>
  crypto.subtle?.digest('SHA-256', bytes) ?? ownSha256(bytes).slice().buffer) satisfies Sha256;
