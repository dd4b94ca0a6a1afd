import { createHash } from 'node:crypto';
import { releasePayload } from '@/core/content/release';
import { signature } from '../tools/keys.mjs';

type Facts = { version: string; versionCode: number; sha: string; url: string; publishedAt: string };

/** The signed record of a new version, by which installed apps find and check its package. */
export function signedRelease(file: Uint8Array, facts: Facts) {
  const sha256 = createHash('sha256').update(file).digest('hex');
  const release = { ...facts, bytes: file.length, sha256 };
  return { ...release, signature: signature('release', releasePayload(release), 'der') };
}
