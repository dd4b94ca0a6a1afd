import { createStore, del, entries, get, set } from 'idb-keyval';
import type { Secrets } from './secrets.types';

// A browser has no protected store. Encrypts the secrets in its database, with a key that no script can export.

type Sealed = { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer };

const KEY = 'key';
const database = () => createStore('velmo-secrets', 'secrets');
/** The decrypted secrets. Null if decrypting failed. */
const read = new Map<string, string | null>();

async function ownKey(): Promise<CryptoKey> {
  const kept = await get<CryptoKey>(KEY, database());
  if (kept) return kept;
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  await set(KEY, made, database());
  return made;
}

const succeeds = (work: Promise<unknown>) =>
  work.then(
    () => true,
    () => false,
  );

export const secrets = {
  open: async () => {
    if (!crypto.subtle) return; // a page without HTTPS can't encrypt, so it has never kept a secret
    const key = await ownKey();
    for (const [name, sealed] of await entries<string, Sealed | CryptoKey>(database())) {
      if (name === KEY || !('iv' in sealed)) continue;
      const { iv, data } = sealed;
      const secret = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, data).catch(() => null);
      read.set(name, secret && new TextDecoder().decode(secret));
    }
  },
  get: (name) => {
    const secret = read.get(name);
    if (secret === null) throw new Error(`Not to be read: ${name}`);
    return secret ?? null;
  },
  set: (name, secret) => {
    const keep = async () => {
      const iv = crypto.getRandomValues(new Uint8Array(12));
      const data = await crypto.subtle.encrypt(
        { name: 'AES-GCM', iv },
        await ownKey(),
        new TextEncoder().encode(secret),
      );
      await set(name, { iv, data } satisfies Sealed, database());
      read.set(name, secret);
    };
    return succeeds(keep());
  },
  remove: (name) => {
    read.delete(name);
    return succeeds(del(name, database()));
  },
} satisfies Secrets;
