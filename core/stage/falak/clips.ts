import { log } from '@/core/document/log';
import type { PrayerContext } from '@/core/prayer/context';
import { FARD, type FardPrayer } from '@/core/prayer/terms';

type ClipPath = `cache/${string}`;

type Port = {
  files: {
    size: (path: ClipPath) => number | null;
    address: (path: ClipPath) => string;
    move: (from: ClipPath, to: ClipPath) => void;
    remove: (path: ClipPath) => void;
  };
  /** Writes what the server sends to a file. Throws unless the request succeeds. */
  download: (url: string, to: ClipPath) => Promise<void>;
};

type Notify = (address: string | null) => void;

/** The file of a clip, named by the path of its address. */
export const clipPath = (url: string): ClipPath =>
  `cache/falak-clips/${url.replace(/^https?:\/\/[^/]*\//, '').replace(/[^A-Za-z0-9.-]+/g, '_')}`;

/** Returns the prayers in the order in which their clips are worth having: first the next one, then the current one. */
export const clipOrder = ({ next, current }: Pick<PrayerContext, 'next' | 'current'>): FardPrayer[] => [
  ...new Set([next.prayer, current?.prayer ?? next.prayer, ...FARD]),
];

/** The clips on the phone. They are downloaded one after another. */
export function clipCache({ files, download }: Port) {
  const states = new Map<string, 'here' | 'fetching' | 'failed'>();
  const waiting = new Map<string, Set<Notify>>();
  let queue: string[] = [];
  let busy = false;

  /** Returns the address of a clip's file, or null if it isn't on the phone. */
  function falakClipHere(url: string): string | null {
    try {
      const path = clipPath(url);
      if (states.get(url) !== 'here') {
        if (!files.size(path)) return null;
        states.set(url, 'here');
      }
      return files.address(path);
    } catch {
      return null;
    }
  }

  /** Queues the clips that aren't on the phone yet: behind those that wait already, or in front of them. */
  function falakClipFetch(urls: readonly string[], front = false) {
    const wanted = urls.filter((url) => !falakClipHere(url) && states.get(url) !== 'fetching');
    const others = queue.filter((url) => !wanted.includes(url));
    queue = front ? [...wanted, ...others] : [...others, ...wanted];
    void next();
  }

  async function next() {
    const url = busy ? undefined : queue.shift();
    if (url === undefined) return;
    busy = true;
    states.set(url, 'fetching');
    const address = await fetched(url);
    states.set(url, address ? 'here' : 'failed');
    busy = false;
    for (const notify of waiting.get(url) ?? []) notify(address);
    waiting.delete(url);
    void next();
  }

  async function fetched(url: string): Promise<string | null> {
    const path = clipPath(url);
    const part: ClipPath = `${path}.part`;
    const began = Date.now();
    try {
      files.remove(part);
      await download(url, part);
      const bytes = files.size(part);
      if (!bytes) throw new Error('empty');
      files.move(part, path);
      log('falak-clip-fetched', { url, bytes, ms: Date.now() - began });
      return files.address(path);
    } catch (error) {
      log('falak-clip-failed', { url, error: String(error) });
      try {
        files.remove(part);
      } catch {} // the next download of this clip removes it
      return null;
    }
  }

  /** Waits `ms` for a clip's address. Null if it hasn't come by then; its download goes on, for the next dive. */
  function falakClipWait(url: string, ms: number): Promise<string | null> {
    const here = falakClipHere(url);
    if (here) return Promise.resolve(here);
    return new Promise((done) => {
      const listeners = waiting.get(url) ?? new Set<Notify>();
      const notify: Notify = (address) => {
        clearTimeout(timer);
        listeners.delete(notify);
        done(address);
      };
      const timer = setTimeout(notify, ms, null);
      waiting.set(url, listeners.add(notify));
      falakClipFetch([url], true);
    });
  }

  return { falakClipHere, falakClipFetch, falakClipWait };
}

export const falakClipNotPlayed = (why: string) => log('falak-clip-not-played', { why });
