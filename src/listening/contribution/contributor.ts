import { ed25519 } from '@noble/curves/ed25519.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import * as v from 'valibot';
import { log } from '@/core/document/log';
import { checkInvite, type InviteCheck } from '@/core/listening/contribution/invite';
import { CONSENT_VERSION } from '@/core/listening/contribution/manifest';
import type { ContributionAbout, ContributorInvite } from '@/core/listening/contribution/meta';
import { randomBytes } from '@/src/platform/random';
import { secrets } from '@/src/platform/secrets';
import { createPersistedState } from '@/src/state/persisted-state';
import { stored } from '@/src/state/stored';

/** `sk`: the secret key, followed by the public one. */
const deviceSchema = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({ sk: v.pipe(v.string(), v.regex(/^[\da-f]{128}$/)) }),
);

/** An invited reciter, and what they agreed to. */
type Contributor = {
  invite: ContributorInvite | null;
  /** When they accepted the current text. */
  consentAt: number | null;
  /** Whether to offer recording the next check. */
  armed: boolean;
  about: ContributionAbout;
};

/** The device key's name in the protected store. */
const DEVICE_KEY = 'velmo.contrib.device';

const invite = stored('velmo.contrib.invite');
const consent = stored('velmo.contrib.consent');
const armed = stored('velmo.contrib.armed');
const about = stored('velmo.contrib.about');
const earlyKey = stored('velmo.contrib.device');

const load = (): Contributor => ({
  invite: invite.read(),
  consentAt: consent.read()?.at ?? null,
  armed: armed.read() === 1,
  about: about.read(),
});
const contributorState = createPersistedState<Contributor>({
  load,
  blank: load,
  save: (next) =>
    invite.update(() => next.invite) &&
    consent.update(() =>
      next.consentAt === null ? null : { version: CONSENT_VERSION, at: next.consentAt },
    ) &&
    about.update(() => next.about) &&
    armed.update(() => (next.armed ? 1 : 0)),
});

const change = (next: Partial<Contributor>) => contributorState.update((now) => ({ ...now, ...next }));

const publicKeys = require('../../../data/built/keys.json') as { invites: string; contributions: string };
/** Returns the raw key, which is at the end of its SubjectPublicKeyInfo. */
const bare = (key: string) => Uint8Array.from(atob(key), (letter) => letter.charCodeAt(0)).slice(-32);
export const serviceKey = () => bare(publicKeys.contributions);

export const contributor = {
  read: contributorState.read,
  use: contributorState.use,
  /** Null without an invite, or if it has expired. */
  invited: (): ContributorInvite | null => {
    const { invite } = contributorState.read();
    return invite && Date.now() < invite.expiresAt ? invite : null;
  },
  armed: () => {
    const { armed, consentAt } = contributorState.read();
    return armed && consentAt !== null && contributor.invited() !== null;
  },
  accept: (code: string): InviteCheck => {
    const checked = checkInvite(code, bare(publicKeys.invites), Date.now());
    if (checked.ok) change({ invite: checked.invite });
    return checked;
  },
  /** Keeps the recordings. */
  forgetInvite: () => change({ invite: null, consentAt: null, armed: false }),
  agree: () => change({ consentAt: Date.now(), armed: true }),
  setArmed: (armed: boolean) => change({ armed }),
  saveAbout: (about: Partial<ContributionAbout>) =>
    change({ about: { ...contributorState.read().about, ...about } }),
};

/** The phone's own signing key, by which the service recognises it. Rejects if the protected store can't be read. */
export async function secretKey(): Promise<Uint8Array> {
  await secrets.open();
  const safe = secrets.get(DEVICE_KEY);
  // Older versions kept it in the app's own store.
  if (!safe && !earlyKey.refresh()) throw new Error('the device key can’t be read');
  const known = v.safeParse(deviceSchema, safe ?? earlyKey.read());
  const secret = known.success ? hexToBytes(known.output.sk.slice(0, 64)) : randomBytes(32);
  if (safe && known.success) return secret;
  const pk = bytesToHex(ed25519.getPublicKey(secret));
  const saved = await secrets.set(DEVICE_KEY, JSON.stringify({ pk, sk: bytesToHex(secret) + pk }));
  if (!saved) throw new Error('the device key could not be kept');
  earlyKey.update(() => '');
  log('contrib-device-key', { publicKey: pk });
  return secret;
}
