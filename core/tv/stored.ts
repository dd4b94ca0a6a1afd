import { isFields } from '@/core/document/fields';
import { log } from '@/core/document/log';
import type { KeyValueStore } from '@/core/document/split-store';
import { saveDocument, unreadableKey } from '@/core/document/store';
import type { TvPairing } from './pairing';

// The pairings lie in the app's store, without what signs messages: that is kept where no other app reads it.

const TVS_KEY = 'velmo.tvs';

type SecretStore = {
  /** Once before the first reading. */
  open(): Promise<void>;
  /** Throws when the store can't tell. */
  get(name: string): string | null;
  set(name: string, secret: string): Promise<boolean>;
  remove(name: string): Promise<boolean>;
};

const nameOf = (tv: string) => `velmo.tv.${tv}`;

/**
 * Saved one after another, each time with all that the last save that went well doesn't hold. As long as the stores
 * can't tell what was kept, nothing takes its place.
 */
export function keptPairings(store: KeyValueStore, secrets: SecretStore) {
  let pairings: readonly TvPairing[] = [];
  let stored: Promise<readonly TvPairing[]> | null = null;
  /** Throws when the stores can't be read now. */
  const open = async () => {
    await secrets.open();
    const found = await readPairings(store, secrets);
    if (stored) return;
    const added = pairings;
    pairings = [...found.filter(({ tv }) => !added.some((each) => each.tv === tv)), ...added];
    stored = Promise.resolve(found);
  };
  return {
    read: () => pairings,
    open,
    /** Whether all of it was kept. */
    save: async (next: readonly TvPairing[]): Promise<boolean> => {
      pairings = next;
      if (!stored) await open().catch((error) => log('tvs-not-read', error));
      if (!stored) return false;
      const wanted = pairings;
      const before = stored;
      const saved = before.then((list) => savePairings(store, secrets, wanted, list));
      stored = saved.then((done) => (done ? wanted : before));
      return saved;
    },
  };
}

async function readPairings(store: KeyValueStore, secrets: SecretStore): Promise<TvPairing[]> {
  const text = store.get(TVS_KEY);
  const list = listIn(text);
  if (text && !list) store.set(unreadableKey(TVS_KEY), text);
  const stored = (list ?? []).filter(isFields);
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

function listIn(text: string | null): unknown[] | null {
  try {
    const list: unknown = JSON.parse(text ?? '[]');
    return Array.isArray(list) ? list : null;
  } catch {
    return null;
  }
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
