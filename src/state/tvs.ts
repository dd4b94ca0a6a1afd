import { log } from '@/core/document/log';
import { TV_MAILBOX } from '@/core/text/addresses';
import type { OpenSocket } from '@/core/tv/lan-link';
import { createMailbox } from '@/core/tv/mailbox';
import { createPairingStore } from '@/core/tv/pairing-store';
import { TvRegistry } from '@/core/tv/registry';
import { request } from '@/src/platform/request';
import { secrets } from '@/src/platform/secrets';
import { createSharedState } from './shared-state';
import { stored } from './stored';

const pairings = createPairingStore(stored('velmo.tvs'), secrets);
/** Grows with each change of a TV. */
const version = createSharedState(0);
const notify = () => version.set(version.read() + 1);

export const openSocket: OpenSocket = (address, on) => {
  try {
    const socket = new WebSocket(address);
    socket.onopen = on.open;
    socket.onmessage = ({ data }) => on.message(String(data));
    socket.onclose = on.closed;
    return { send: (text) => socket.send(text), close: () => socket.close() };
  } catch {
    return null; // not an address
  }
};

const registry = new TvRegistry({
  pairings,
  openSocket,
  mailbox: createMailbox(TV_MAILBOX, request, Date.now),
  // These stand still while the screen is off, also when a sound plays: then nobody looks at the TVs.
  timers: { set: (run, ms) => window.setTimeout(run, ms), clear: (timer) => clearTimeout(timer) },
  now: Date.now,
  notify,
});

/** Retries after so long: right after a phone has started, its protected store may not answer yet. */
const AGAIN_MS = [1000, 5000, 30_000];

/** Loads the paired TVs. Until then the list is empty. */
export async function openTvs() {
  for (const wait of [...AGAIN_MS, null]) {
    try {
      const readAll = await pairings.open();
      notify();
      if (readAll) return;
    } catch (error) {
      log('tvs-not-read', error);
    }
    if (wait) await new Promise((later) => setTimeout(later, wait));
  }
}

/** False while the paired TVs are loading: one that is missing may still be paired. */
export const useTvsLoaded = () => version.use(pairings.isComplete);

/** The paired TVs and their state: `tvs.use((registry) => registry.view(tv)?.state?.visible)`. */
export const tvs = Object.assign(registry, {
  use: <Part>(pick: (tvs: TvRegistry) => Part): Part => version.use(() => pick(registry)),
});
