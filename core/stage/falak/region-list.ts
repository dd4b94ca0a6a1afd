import { log } from '@/core/document/log';
import type { EditableDocument } from '@/core/document/stored-document';
import { HOUR_MS } from '@/core/numbers';
import { Subscribers } from '@/core/subscribers';
import { FALAK_BUILTIN_REGIONS, FALAK_REGIONS_URL, type FalakRegions, parseFalakRegions } from './regions';

const FRESH_MS = 12 * HOUR_MS;

type Port = {
  /** The server's last list, and when it came. */
  kept: EditableDocument<{ at: number; list: unknown }>;
  /** Returns the server's answer, parsed. Throws if none comes in time. */
  load: (url: string) => Promise<unknown>;
  now: () => number;
};

/** The list of regions in use, and its copy in the store. */
export function regionList({ kept, load, now }: Port) {
  let current: FalakRegions | undefined;
  let at = 0;
  let loading = false;
  const subscribers = new Subscribers();

  function stored(): FalakRegions | null {
    const copy = kept.read();
    const list = parseFalakRegions(copy.list);
    if (list) at = copy.at;
    return list;
  }

  const read = () => (current ??= stored() ?? FALAK_BUILTIN_REGIONS);

  return {
    read,
    subscribe: subscribers.add,
    /** Fetches the list when the one in use is older than half a day. */
    refresh: async () => {
      read();
      if (loading || Math.abs(now() - at) < FRESH_MS) return; // a time to come was noted by a wrong clock
      loading = true;
      try {
        // The hour in the address keeps caches on the way from holding it for longer.
        const answer = await load(`${FALAK_REGIONS_URL}?t=${Math.floor(now() / HOUR_MS)}`);
        const list = parseFalakRegions(answer);
        if (!list) throw new Error('unreadable list');
        current = list;
        at = now();
        kept.update(() => ({ at, list: answer })); // if it can't be stored, it is fetched again at the next start
        log('falak-regions', { regions: list.regions.map(({ id }) => id).join(',') });
        subscribers.notify();
      } catch (error) {
        log('falak-regions-failed', error);
      } finally {
        loading = false;
      }
    },
  };
}
