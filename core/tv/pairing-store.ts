import * as v from 'valibot';
import { optional } from '@/core/document/fields';
import { log } from '@/core/document/log';
import type { StoredDocument } from '@/core/document/stored-document';
import { isTvAddress, type TvPairing } from './pairing';

// The app's store keeps the pairings, and the phone's protected store their secrets, which sign the messages.

type SecretStore = {
  /** Must resolve before `get` is called. */
  open(): Promise<void>;
  /** Throws if the store can't be read. */
  get(name: string): string | null;
  set(name: string, secret: string): Promise<boolean>;
  remove(name: string): Promise<boolean>;
};

const secretName = (tv: string) => `velmo.tv.${tv}`;

export const pairingSchema = v.object({
  tv: v.string(),
  name: v.fallback(v.string(), 'TV'),
  ip: v.fallback(v.pipe(v.string(), v.check(isTvAddress)), ''),
  mac: v.fallback(v.string(), ''),
  pairedAt: v.fallback(v.string(), ''),
  /** Where an earlier version kept it. */
  secret: optional(v.string()),
});
type StoredPairing = v.InferOutput<typeof pairingSchema>;

/**
 * Saves run one after another. Each also writes what failed to be saved before.
 * Nothing is saved while the list can't be read, and a TV whose secret can't be read keeps its entry.
 */
export function createPairingStore(
  list: Pick<StoredDocument<StoredPairing[]>, 'refresh' | 'read' | 'update'>,
  secrets: SecretStore,
) {
  let pairings: readonly TvPairing[] = [];
  /** Entries whose secrets couldn't be read yet. Null until the list has been read. */
  let unreadable: readonly StoredPairing[] | null = null;
  let lastSaved: Promise<readonly TvPairing[]> = Promise.resolve([]);

  /** Returns whether every secret could be read. Throws if a store can't be read at all. */
  const open = async (): Promise<boolean> => {
    await secrets.open();
    if (!list.refresh()) throw new Error('the list can’t be read');
    const stillUnreadable: StoredPairing[] = [];
    const found: TvPairing[] = [];
    const inList: TvPairing[] = [];
    for (const entry of unreadable ?? list.read()) {
      const { secret: listedSecret, ...pairing } = entry;
      if (pairings.some(({ tv }) => tv === pairing.tv)) continue;
      try {
        const secret = secrets.get(secretName(pairing.tv));
        if (secret) found.push({ ...pairing, secret });
        else if (listedSecret) inList.push({ ...pairing, secret: listedSecret });
      } catch (error) {
        log('tv-secret-not-read', error);
        stillUnreadable.push(entry);
      }
    }
    unreadable = stillUnreadable;
    pairings = [...found, ...inList, ...pairings];
    lastSaved = lastSaved.then((before) => [...before, ...found]);
    if (inList.length > 0) await save(pairings);
    return stillUnreadable.length === 0;
  };

  /** Returns whether everything was saved. */
  const save = async (next: readonly TvPairing[]): Promise<boolean> => {
    pairings = next;
    if (!unreadable) await open().catch((error) => log('tvs-not-read', error));
    if (!unreadable) return false;
    const wanted = pairings;
    const before = lastSaved;
    const saved = before.then((kept) => write(wanted, kept));
    lastSaved = saved.then((done) => (done ? wanted : before));
    return saved;
  };

  async function write(next: readonly TvPairing[], before: readonly TvPairing[]): Promise<boolean> {
    const isKept = ({ tv, secret }: TvPairing) =>
      before.some((pairing) => pairing.tv === tv && pairing.secret === secret);
    for (const pairing of next)
      if (!isKept(pairing) && !(await secrets.set(secretName(pairing.tv), pairing.secret))) return false;
    const removed = before.filter(({ tv }) => !next.some((pairing) => pairing.tv === tv));
    // Changes only what this save is about: another tab may have paired TVs too, and some may be unreadable.
    const saved = list.update((stored) => {
      const entries = new Map(stored.map((entry) => [entry.tv, entry]));
      for (const { tv } of removed) entries.delete(tv);
      for (const { secret: _, ...fields } of next.filter((pairing) => !before.includes(pairing)))
        entries.set(fields.tv, fields);
      return [...entries.values()];
    });
    for (const { tv } of removed) await secrets.remove(secretName(tv));
    return saved;
  }

  return {
    read: () => pairings,
    /** False while there may be TVs that couldn't be read. */
    isComplete: () => unreadable?.length === 0,
    open,
    save,
  };
}
