import { log } from '@/core/document/log';
import type { KeyValueStore } from '@/core/document/split-store';
import { HOUR_MS } from '@/core/numbers';
import { FALAK_BUILTIN_REGIONS, FALAK_REGIONS_URL, type FalakRegions, parseFalakRegions } from './regions';

export const FALAK_REGIONS_KEY = 'velmo.falak.regions';

const FRESH_MS = 12 * HOUR_MS;

type Port = {
  store: KeyValueStore;
  /** The parsed answer; throws when none comes in time. */
  load: (url: string) => Promise<unknown>;
  now: () => number;
};

/** The list of regions in use, and its copy in the store. */
export function regionList({ store, load, now }: Port) {
  let current: FalakRegions | undefined;
  let at = 0;
  let loading = false;
  const listeners = new Set<() => void>();

  function stored(): FalakRegions | null {
    try {
      const copy = JSON.parse(store.get(FALAK_REGIONS_KEY) ?? 'null');
      const list = parseFalakRegions(copy?.list);
      if (list && typeof copy.at === 'number') at = copy.at;
      return list;
    } catch {
      return null; // the built-in regions serve until the list has come again
    }
  }

  const read = () => (current ??= stored() ?? FALAK_BUILTIN_REGIONS);

  return {
    read,
    subscribe: (notify: () => void) => {
      listeners.add(notify);
      return () => void listeners.delete(notify);
    },
    /** Fetches the list when the one in use is older than half a day. */
    refresh: async () => {
      read();
      if (loading || now() - at < FRESH_MS) return;
      loading = true;
      try {
        // The hour in the address keeps caches on the way from holding it for longer.
        const answer = await load(`${FALAK_REGIONS_URL}?t=${Math.floor(now() / HOUR_MS)}`);
        const list = parseFalakRegions(answer);
        if (!list) throw new Error('unreadable list');
        current = list;
        at = now();
        try {
          store.set(FALAK_REGIONS_KEY, JSON.stringify({ at, list: answer }));
        } catch {} // it is fetched again at the next start
        log('falak-regions', { regions: list.regions.map(({ id }) => id).join(',') });
        for (const notify of [...listeners]) notify();
      } catch (error) {
        log('falak-regions-failed', error);
      } finally {
        loading = false;
      }
    },
  };
}
