import { isFields } from '@/core/document/fields';
import { log } from '@/core/document/log';
import type { KeyValueStore } from '@/core/document/split-store';
import { saveDocument } from '@/core/document/store';
import type { TvPairing } from './pairing';

// The pairings lie in the app's store, without what signs messages: that is kept where no other app reads it.

const TVS_KEY = 'velmo.tvs';

type SecretStore = {
  get(name: string): string | null;
  set(name: string, secret: string): Promise<boolean>;
  remove(name: string): Promise<boolean>;
};

const nameOf = (tv: string) => `velmo.tv.${tv}`;

/** Saved one after another, each time with all that the last save that went well doesn't hold. */
export function keptPairings(store: KeyValueStore, secrets: SecretStore) {
  let pairings: readonly TvPairing[] = [];
  let stored = Promise.resolve(pairings);
  return {
    read: () => pairings,
    open: async () => {
      pairings = await readPairings(store, secrets);
      stored = Promise.resolve(pairings);
    },
    /** Whether all of it was kept. */
    save: (next: readonly TvPairing[]): Promise<boolean> => {
      pairings = next;
      const before = stored;
      const saved = before.then((list) => savePairings(store, secrets, next, list));
      stored = saved.then((done) => (done ? next : before));
      return saved;
    },
  };
}

async function readPairings(store: KeyValueStore, secrets: SecretStore): Promise<TvPairing[]> {
  let list: unknown;
  try {
    list = JSON.parse(store.get(TVS_KEY) ?? '[]');
  } catch (error) {
    log('tvs-not-read', error);
  }
  const stored = Array.isArray(list) ? list.filter(isFields) : [];
  const found = stored.flatMap(({ tv, secret: inList, ...fields }): TvPairing[] => {
    if (typeof tv !== 'string') return [];
    const secret = secrets.get(nameOf(tv)) ?? (typeof inList === 'string' ? inList : null);
    const { name = 'TV', ip = '', mac = '', pairedAt = '' } = fields as Partial<TvPairing>;
    return secret ? [{ tv, secret, name, ip, mac, pairedAt }] : [];
  });
  // An earlier version kept the secrets in the list.
  if (stored.some(({ secret }) => secret)) await savePairings(store, secrets, found, []);
  return found;
}

async function savePairings(
  store: KeyValueStore,
  secrets: SecretStore,
  next: readonly TvPairing[],
  before: readonly TvPairing[],
): Promise<boolean> {
  const known = (tv: string, secret: string) =>
    before.some((pairing) => pairing.tv === tv && pairing.secret === secret);
  for (const { tv, secret } of next)
    if (!known(tv, secret) && !(await secrets.set(nameOf(tv), secret))) return false;
  const saved = saveDocument(
    store,
    TVS_KEY,
    next.map(({ secret: _, ...fields }) => fields),
  );
  for (const { tv } of before)
    if (!next.some((pairing) => pairing.tv === tv)) await secrets.remove(nameOf(tv));
  return saved;
}
