import * as v from 'valibot';
import { maybe } from '@/core/document/fields';
import type { Keeper } from '@/core/document/keeper';
import { log } from '@/core/document/log';
import { isTvAddress, type TvPairing } from './pairing';

// The pairings lie in the app's store, without what signs messages: that is kept where no other app reads it.

type SecretStore = {
  /** Once before the first reading. */
  open(): Promise<void>;
  /** Throws when the store can't tell. */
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
  secret: maybe(v.string()),
});
type StoredPairing = v.InferOutput<typeof pairingSchema>;

/**
 * The paired TVs. They are saved one after another, each time with all that the last save that went well doesn't hold.
 * As long as the list can't be read, nothing takes its place; a TV whose secret can't be read keeps its entry.
 */
export function createPairingStore(
  list: Pick<Keeper<StoredPairing[]>, 'refresh' | 'read' | 'update'>,
  secrets: SecretStore,
) {
  let pairings: readonly TvPairing[] = [];
  /** Entries of the list whose secrets couldn't be read so far. Null until the list was read. */
  let unreadable: readonly StoredPairing[] | null = null;
  let stored: Promise<readonly TvPairing[]> = Promise.resolve([]);

  /** Whether every TV's secret could be read. Throws when the stores can't be read at all. */
  const open = async (): Promise<boolean> => {
    await secrets.open();
    if (!list.refresh()) throw new Error('the list can’t be read');
    const stillUnreadable: StoredPairing[] = [];
    const found: TvPairing[] = [];
    const inList: TvPairing[] = [];
    for (const entry of unreadable ?? list.read()) {
      const { secret: early, ...pairing } = entry;
      if (pairings.some(({ tv }) => tv === pairing.tv)) continue;
      try {
        const secret = secrets.get(secretName(pairing.tv));
        if (secret) found.push({ ...pairing, secret });
        else if (early) inList.push({ ...pairing, secret: early });
      } catch (error) {
        log('tv-secret-not-read', error);
        stillUnreadable.push(entry);
      }
    }
    unreadable = stillUnreadable;
    pairings = [...found, ...inList, ...pairings];
    stored = stored.then((before) => [...before, ...found]);
    if (inList.length > 0) await save(pairings);
    return stillUnreadable.length === 0;
  };

  /** Whether all of it was kept. */
  const save = async (next: readonly TvPairing[]): Promise<boolean> => {
    pairings = next;
    if (!unreadable) await open().catch((error) => log('tvs-not-read', error));
    if (!unreadable) return false;
    const wanted = pairings;
    const before = stored;
    const saved = before.then((kept) => write(wanted, kept));
    stored = saved.then((done) => (done ? wanted : before));
    return saved;
  };

  async function write(next: readonly TvPairing[], before: readonly TvPairing[]): Promise<boolean> {
    const isKept = ({ tv, secret }: TvPairing) =>
      before.some((pairing) => pairing.tv === tv && pairing.secret === secret);
    const isNext = ({ tv }: StoredPairing) => next.some((pairing) => pairing.tv === tv);
    for (const pairing of next)
      if (!isKept(pairing) && !(await secrets.set(secretName(pairing.tv), pairing.secret))) return false;
    const saved = list.update(() => [
      ...(unreadable ?? []).filter((entry) => !isNext(entry)),
      ...next.map(({ secret: _, ...fields }) => fields),
    ]);
    for (const pairing of before) if (!isNext(pairing)) await secrets.remove(secretName(pairing.tv));
    return saved;
  }

  return {
    read: () => pairings,
    /** False while there may be TVs that can't be read. */
    known: () => unreadable?.length === 0,
    open,
    save,
  };
}
