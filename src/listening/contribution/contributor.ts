import { ed25519 } from '@noble/curves/ed25519.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import * as v from 'valibot';
import { log } from '@/core/document/log';
import { type ContributorInvite, checkInvite, type InviteCheck } from '@/core/listening/contribution/invite';
import { CONSENT_VERSION } from '@/core/listening/contribution/manifest';
import { aboutSchema, type ContributionAbout } from '@/core/listening/contribution/meta';
import { sqliteStore } from '@/src/platform/key-value';
import { randomBytes } from '@/src/platform/random';
import { secrets } from '@/src/platform/secrets';
import { persisted } from '@/src/state/persisted';

const inviteSchema = v.object({
  code: v.string(),
  contributorId: v.string(),
  expiresAt: v.number(),
  acceptedAt: v.number(),
});
/** The secret key has the public one at its end. */
const deviceSchema = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({ sk: v.pipe(v.string(), v.regex(/^[\da-f]{128}$/)) }),
);
const consentSchema = v.object({ version: v.literal(CONSENT_VERSION), at: v.number() });

/** Someone who was invited to give recordings, and what they agreed to. */
type Contributor = {
  invite: ContributorInvite | null;
  /** When they accepted the text as it is now. */
  consentAt: number | null;
  /** The next check is to be recorded, if they say so once more. */
  armed: boolean;
  about: ContributionAbout;
};

const KEY = 'velmo.contrib.';
const DEVICE_KEY = `${KEY}device`;

const stored = persisted<Contributor>({
  load: () => ({
    invite: read(inviteSchema, 'invite'),
    consentAt: read(consentSchema, 'consent')?.at ?? null,
    armed: sqliteStore.get(`${KEY}armed`) === '1',
    about: read(aboutSchema, 'about') ?? { mic: 'unknown' },
  }),
  blank: () => ({ invite: null, consentAt: null, armed: false, about: { mic: 'unknown' } }),
  save: ({ invite, consentAt, armed, about }) => {
    try {
      write('invite', invite);
      write('consent', consentAt === null ? null : { version: CONSENT_VERSION, at: consentAt });
      write('about', about);
      if (armed) sqliteStore.set(`${KEY}armed`, '1');
      else sqliteStore.remove(`${KEY}armed`);
      return true;
    } catch (error) {
      log('contrib-save-error', error);
      return false;
    }
  },
});

function read<Value>(schema: v.GenericSchema<unknown, Value>, name: string): Value | null {
  const found = v.safeParse(v.pipe(v.string(), v.parseJson(), schema), sqliteStore.get(KEY + name));
  return found.success ? found.output : null;
}

const write = (name: string, value: object | null) =>
  value ? sqliteStore.set(KEY + name, JSON.stringify(value)) : sqliteStore.remove(KEY + name);

const change = (next: Partial<Contributor>) => stored.update((now) => ({ ...now, ...next }));

const publicKeys = require('../../../data/built/keys.json') as { invites: string; contributions: string };
/** The bare key stands at the end of its SubjectPublicKeyInfo. */
const bare = (key: string) => Uint8Array.from(atob(key), (letter) => letter.charCodeAt(0)).slice(-32);
export const serviceKey = () => bare(publicKeys.contributions);

export const contributor = {
  read: stored.read,
  use: stored.use,
  /** Null when there is none, or it has ended. */
  invited: (): ContributorInvite | null => {
    const { invite } = stored.read();
    return invite && Date.now() < invite.expiresAt ? invite : null;
  },
  armed: () => {
    const { armed, consentAt } = stored.read();
    return armed && consentAt !== null && contributor.invited() !== null;
  },
  accept: (code: string): InviteCheck => {
    const checked = checkInvite(code, bare(publicKeys.invites), Date.now());
    if (checked.ok) change({ invite: checked.invite });
    return checked;
  },
  /** The recordings stay. */
  forgetInvite: () => change({ invite: null, consentAt: null, armed: false }),
  agree: () => change({ consentAt: Date.now(), armed: true }),
  setArmed: (armed: boolean) => change({ armed }),
  saveAbout: (about: Partial<ContributionAbout>) => change({ about: { ...stored.read().about, ...about } }),
};

/** The phone's own key, by which the service knows it again. Rejects when the protected store can't tell. */
export async function secretKey(): Promise<Uint8Array> {
  await secrets.open();
  const kept = secrets.get(DEVICE_KEY);
  // It once lay in the app's own store.
  const known = v.safeParse(deviceSchema, kept ?? sqliteStore.get(DEVICE_KEY));
  const secret = known.success ? hexToBytes(known.output.sk.slice(0, 64)) : randomBytes(32);
  if (kept && known.success) return secret;
  const pk = bytesToHex(ed25519.getPublicKey(secret));
  const saved = await secrets.set(DEVICE_KEY, JSON.stringify({ pk, sk: bytesToHex(secret) + pk }));
  if (!saved) throw new Error('the device key could not be kept');
  sqliteStore.remove(DEVICE_KEY);
  log('contrib-device-key', { publicKey: pk });
  return secret;
}
