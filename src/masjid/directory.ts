import { useEffect, useSyncExternalStore } from 'react';
import { log } from '@/core/document/log';
import {
  MASJID_PACK_URL,
  type MasjidPack,
  masjidOfSite,
  parseMasjidPack,
  prepareMasjidSearch,
} from '@/core/masjid/directory';
import { DAY_MS } from '@/core/numbers';
import { Subscribers } from '@/core/subscribers';
import { fetchLongText } from '@/src/platform/fetch-long-text';
import { files } from '@/src/platform/files';
import { rest } from '@/src/platform/rest';
import { stored } from '@/src/state/stored';

/** The directory as the screens see it. An old one serves until a newer one has come. */
export type MasjidPackState = { status: 'loading' | 'ready' | 'offline'; pack: MasjidPack | null };

const FILE = 'documents/masjids/index.json';
const ARRIVING = 'cache/masjids.json';
const FRESH_MS = 7 * DAY_MS;
const MAX_BYTES = 16_000_000;
/** Enough for a megabyte over a weak connection. */
const TIMEOUT_MS = 120_000;

const fetchedAt = stored('velmo.masjid.directoryFetched');
/** No `createSharedState`, since that compares each masjid of a new directory with the old one. */
let directory: MasjidPackState = { status: 'loading', pack: null };
const subscribers = new Subscribers();
let opening = false;

export function useMasjidPack(): MasjidPackState {
  useEffect(openDirectory, []);
  return useSyncExternalStore(subscribers.add, () => directory);
}

function setDirectory(status: MasjidPackState['status'], pack: MasjidPack | null) {
  if (status === directory.status && pack === directory.pack) return;
  directory = { status, pack };
  subscribers.notify();
  if (pack) void prepareMasjidSearch(pack, rest);
}

/** The masjid of the directory that has this website, as far as the phone has the directory. */
export async function masjidOfWebsite(site: string) {
  const pack = await masjidPackAtHand();
  return pack && masjidOfSite(pack, site);
}

/** Reads the directory when it is first needed, and fetches it when there is none or it has grown old. */
export function openDirectory() {
  if (opening) return;
  opening = true;
  void open().finally(() => {
    opening = false;
  });
}

async function open() {
  const before = await masjidPackAtHand();
  const age = Date.now() - fetchedAt.read();
  if (before && Math.abs(age) < FRESH_MS) return;
  if (!before) setDirectory('loading', null);
  const pack = (await fetchMasjidPack()) ?? before;
  setDirectory(pack ? 'ready' : 'offline', pack);
}

/** The loaded directory, or the one that the phone has stored. */
async function masjidPackAtHand(): Promise<MasjidPack | null> {
  const pack = directory.pack ?? (await storedMasjidPack());
  if (pack) setDirectory('ready', pack);
  return pack;
}

async function storedMasjidPack(): Promise<MasjidPack | null> {
  try {
    const text = await files.readWhole(FILE);
    return text ? parseMasjidPack(JSON.parse(text)) : null;
  } catch (error) {
    log('masjids-read-error', { error: String(error) });
    return null;
  }
}

async function fetchMasjidPack(): Promise<MasjidPack | null> {
  try {
    const text = await fetchLongText(MASJID_PACK_URL, ARRIVING, MAX_BYTES, TIMEOUT_MS);
    const pack = text && parseMasjidPack(JSON.parse(text));
    if (!pack) throw new Error(text ? 'not a masjid pack' : 'no answer');
    files.move(ARRIVING, FILE);
    fetchedAt.update(() => Date.now());
    log('masjids-fetched', {
      masjids: pack.rows.length,
      bytes: text.length,
      generatedAt: pack.generatedAt,
    });
    return pack;
  } catch (error) {
    log('masjids-fetch-error', { error: String(error) });
    return null;
  }
}
