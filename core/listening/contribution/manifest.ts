import { utf8ToBytes } from '@noble/hashes/utils.js';
import * as v from 'valibot';

export const CONSENT_VERSION = 'recitation-contribution-v1';
export const MANIFEST_HEADER = 'x-velmo-manifest';
export const UPLOAD_MAX_BYTES = 60 * 2 ** 20;
/** How far the clocks of phone and service may differ when a recording is deleted. */
export const DELETE_SKEW_MS = 600_000;

const hex = (digits: number) => v.pipe(v.string(), v.regex(new RegExp(`^[\\da-f]{${digits}}$`)));
const within = (least: number, most: number) =>
  v.pipe(v.number(), v.finite(), v.minValue(least), v.maxValue(most));

const manifestSchema = v.object({
  v: v.literal(1),
  id: hex(12),
  contributorId: hex(12),
  invite: v.pipe(v.string(), v.maxLength(200)),
  device: hex(64),
  consentVersion: v.string(),
  createdAt: v.pipe(
    v.string(),
    v.check((text) => !Number.isNaN(Date.parse(text))),
  ),
  range: v.object({ surah: within(1, 114), from: within(1, 286), to: within(1, 286) }),
  seconds: within(0, 36_000),
  bytes: within(1, UPLOAD_MAX_BYTES),
  sha256: hex(64),
});

/** What the service reads about a recording without opening it. */
export type UploadManifest = v.InferOutput<typeof manifestSchema>;

export const manifestHeader = (manifest: UploadManifest) =>
  btoa(String.fromCharCode(...utf8ToBytes(JSON.stringify(manifest))))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');

export function parseUploadManifest(header: string): UploadManifest | null {
  try {
    const text = atob(header.replaceAll('-', '+').replaceAll('_', '/'));
    const bytes = Uint8Array.from(text, (letter) => letter.charCodeAt(0));
    const read = v.safeParse(manifestSchema, JSON.parse(new TextDecoder().decode(bytes)));
    return read.success ? read.output : null;
  } catch {
    return null;
  }
}

/** The message that a phone signs to delete its recording. */
export const deleteMessage = (id: string, at: number) => utf8ToBytes(`velmo-contrib-delete|${id}|${at}`);
