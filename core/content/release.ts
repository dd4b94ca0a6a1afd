import * as v from 'valibot';
import { parseJson } from '@/core/json';

/** The pack server's record of a new version of the app. */
export type ReleaseRecord = v.InferOutput<typeof releaseForm>;

const count = v.pipe(v.number(), v.integer(), v.minValue(1));
const releaseForm = v.object({
  version: v.string(),
  versionCode: count,
  url: v.string(),
  bytes: count,
  /** The commit it was built from. */
  sha: v.string(),
  sha256: v.pipe(v.string(), v.regex(/^[0-9a-f]{64}$/)),
  publishedAt: v.string(),
  signature: v.string(),
});

const key: string = require('../../data/built/keys.json').release;

/** Whether the key signed the text: a DER signature as base64. */
type Verify = (text: string, signature: string, publicKey: string) => boolean;

/** The release, or why it is refused. Its package must lie on the pack server. */
export function readRelease(
  text: string,
  { server, verify, publicKey = key }: { server: string; verify: Verify; publicKey?: string },
): ReleaseRecord | 'shape' | 'url' | 'signature' {
  const read = v.safeParse(releaseForm, parseJson(text));
  if (!read.success) return 'shape';
  const release = read.output;
  if (!release.url.startsWith(`${server}/apk/`)) return 'url';
  return verify(releasePayload(release), release.signature, publicKey) ? release : 'signature';
}

/** The signed text: these fields in this order. */
export const releasePayload = ({
  version,
  versionCode,
  sha,
  url,
  bytes,
  sha256,
  publishedAt,
}: Omit<ReleaseRecord, 'signature'>) =>
  JSON.stringify({ version, versionCode, sha, url, bytes, sha256, publishedAt });
