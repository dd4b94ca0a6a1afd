import { useEffect, useSyncExternalStore } from 'react';
import { CatalogData } from '@/core/content/data';
import { CATALOG_KEYS, catalogSignatureDer } from '@/core/content/envelope';
import { type CatalogChannel, CatalogKeeper, type CatalogReason } from '@/core/content/keeper';
import { contentList, onContentList } from '@/core/content/list';
import { catalogTables } from '@/core/content/tables';
import type { DataFileRef } from '@/core/content/terms';
import { log } from '@/core/document/log';
import { PACK_SERVER } from '@/core/text/addresses';
import { useReturn } from '@/src/platform/app-state';
import { appVersion } from '@/src/platform/app-version';
import { verifyP256Native } from '@/src/platform/digests';
import { download } from '@/src/platform/downloads';
import { fetchText } from '@/src/platform/fetch-text';
import { files } from '@/src/platform/files';
import type { FilePath } from '@/src/platform/files.types';
import { stored } from '@/src/state/stored';

const CATALOG_FOLDER = 'documents/catalog';
/** A hundred times what it is; its signature can be looked at only as a whole. */
const CATALOG_MAX_BYTES = 350_000;
const channel = stored('velmo.catalog.channel');

/** The data files of what the catalog adds. */
export const catalogData = new CatalogData(
  {
    async bring(address, name, { bytes, sha256 }) {
      const end = await download({ address, to: inFolder(name), bytes, sha256 }).end;
      return end.is === 'done' || end.is === 'wrong' ? end.is : 'unreachable';
    },
    read: (name) => files.readWhole(inFolder(name)),
    remove: (name) => files.remove(inFolder(name)),
    list: () => files.list(CATALOG_FOLDER).map(({ name }) => name),
    log,
  },
  PACK_SERVER,
);

/** Texts and timings of what the catalog adds, by the id of the layer or pack. */
export const addedTables = catalogTables(catalogData);

const keeper = new CatalogKeeper(
  {
    getText: (address) => fetchText(address, CATALOG_MAX_BYTES),
    verify: (payload, signature, key) => {
      const der = catalogSignatureDer(signature);
      return der !== undefined && verifyP256Native(payload, der, key);
    },
    kept: {
      live: { text: stored('velmo.catalog.live'), stamps: stored('velmo.catalog.live.stamps') },
      test: { text: stored('velmo.catalog.test'), stamps: stored('velmo.catalog.test.stamps') },
    },
    now: Date.now,
    log,
  },
  {
    abilities: { platform: 'phone', app: appVersion.code, needs: ['rtl'] },
    base: PACK_SERVER,
    channel: channel.read(),
    data: catalogData,
  },
);

/** Called before the first screen is loaded, which then shows what the catalog adds. */
export const startContentCatalog = () => keeper.start();

export function askContentCatalog(reason: CatalogReason) {
  // Without a key no answer could be believed.
  if (Object.values(CATALOG_KEYS).some(Boolean)) void keeper.refresh(reason);
}

/** "test" shows what is tried out on the server before everybody gets it. */
export function setCatalogChannel(wanted: CatalogChannel) {
  channel.update(() => wanted);
  keeper.setChannel(wanted);
  askContentCatalog('daily');
}

/** Whether only a new catalog can bring the text of a layer; else another try may. */
export const catalogTextRefused = (id: string) => isRefused(contentList().data.layers.get(id)?.text);

/** As `catalogTextRefused`, for the timings of a pack. */
export const catalogTablesRefused = (id: string) => isRefused(contentList().data.packs.get(id)?.cues);

/** The voices and texts of the moment. */
export const useContentList = () => useSyncExternalStore(onContentList, contentList);

/** Looks for a new catalog once a day, for as long as the app runs. */
export function CatalogSync() {
  const ask = () => askContentCatalog('daily');
  useEffect(ask, []);
  useReturn(ask);
  return null;
}

/** For lists that content is chosen from: whoever opens one sees what is new. */
export function useContentPickerAsk(enabled = true) {
  useEffect(() => {
    if (enabled) askContentCatalog('picker');
  }, [enabled]);
}

const inFolder = (name: string): FilePath => `${CATALOG_FOLDER}/${name}`;
const isRefused = (file: DataFileRef | undefined) => !file || catalogData.isRefused(file);
