import { randomBytes } from 'node:crypto';
import { ed25519 } from '@noble/curves/ed25519.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { type FileEntry, untar } from '@/core/listening/contribution/archive';
import { checkInvite, formatInviteCode, isSigned } from '@/core/listening/contribution/invite';
import {
  CONSENT_VERSION,
  DELETE_SKEW_MS,
  deleteMessage,
  MANIFEST_HEADER,
  parseUploadManifest,
  UPLOAD_MAX_BYTES,
  type UploadManifest,
} from '@/core/listening/contribution/manifest';
import { unseal } from '@/core/listening/contribution/seal';
import { DAY_MS } from '@/core/numbers';
import { publicHalf, secretHalf } from '../tools/keys.mjs';
import { readBody } from './body';
import { errorResponse, type Service } from './service';

const PLACE = '/v1/contribution';
const A_DAY = { uploads: 20, ms: DAY_MS };

type Held = { manifest: UploadManifest; at: number; files: FileEntry[] };
type ContributionKeys = { invites: Uint8Array; secret: Uint8Array };

/** Receives contributed recordings, and keeps them until the server stops. Nobody listens to them here. */
export function contributions(
  keys: () => ContributionKeys,
  now = Date.now,
  held = new Map<string, Held>(),
): Service {
  const take = async (request: Request) => {
    const header = request.headers.get(MANIFEST_HEADER);
    if (!header) return errorResponse(400, 'manifest-missing');
    const manifest = parseUploadManifest(header);
    if (!manifest) return errorResponse(400, 'manifest-invalid');
    const { id, device, invite, contributorId, consentVersion } = manifest;
    const checked = checkInvite(invite, keys().invites, now());
    if (!checked.ok) return errorResponse(403, `invite-${checked.reason}`);
    if (checked.invite.contributorId !== contributorId) return errorResponse(403, 'invite-other');
    if (consentVersion !== CONSENT_VERSION) return errorResponse(409, 'consent-outdated');
    if (held.has(id))
      return errorResponse(409, held.get(id)?.manifest.device === device ? 'exists' : 'id-taken');
    const recent = [...held.values()].filter(
      (each) => each.manifest.contributorId === contributorId && now() - each.at < A_DAY.ms,
    );
    if (recent.length >= A_DAY.uploads) return errorResponse(429, 'too-many-today');

    const body = await readBody(request, UPLOAD_MAX_BYTES);
    if (!body) return errorResponse(413, 'too-large');
    if (body.length !== manifest.bytes || bytesToHex(sha256(body)) !== manifest.sha256)
      return errorResponse(400, 'length-mismatch');
    const archive = unseal(new Uint8Array(body), keys().secret);
    if (!archive) return errorResponse(400, 'manifest-invalid');
    held.set(id, { manifest, at: now(), files: untar(archive) });
    return Response.json({ receipt: id.slice(0, 6).toUpperCase() }, { status: 201 });
  };

  /** Deletes a recording, but only for the phone that sent it. */
  const takeBack = ({ headers }: Request, id: string) => {
    const known = held.get(id);
    if (!known) return errorResponse(404, 'not found');
    const at = Number(headers.get('x-velmo-at'));
    const signature = headers.get('x-velmo-sig') ?? '';
    if (!/^[\da-f]{128}$/.test(signature)) return errorResponse(400, 'signature');
    if (!isSigned(hexToBytes(signature), deleteMessage(id, at), hexToBytes(known.manifest.device)))
      return errorResponse(401, 'signature');
    if (!(Math.abs(now() - at) <= DELETE_SKEW_MS)) return errorResponse(401, 'stale');
    held.delete(id);
    return Response.json({ deleted: id });
  };

  return (request, { pathname }) => {
    if (pathname === PLACE && request.method === 'POST') return take(request);
    const [, id] = /^\/v1\/contribution\/([\da-f]{12})$/.exec(pathname) ?? [];
    return id && request.method === 'DELETE' ? takeBack(request, id) : null;
  };
}

export const contributionKeys = (): ContributionKeys => ({
  invites: new Uint8Array(Buffer.from(publicHalf('invites'), 'base64').subarray(-32)),
  secret: secretHalf('contributions'),
});

/** An invitation code to contribute recordings for so many days. */
export const newInvite = (days: number, now = Date.now()) =>
  formatInviteCode(randomBytes(6).toString('hex'), now + days * A_DAY.ms, (payload) =>
    ed25519.sign(payload, secretHalf('invites')),
  );
