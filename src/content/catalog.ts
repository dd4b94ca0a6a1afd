import { useEffect, useSyncExternalStore } from 'react';
import { type CatalogChannel, CatalogKeeper, type CatalogReason } from '@/core/content/catalog-keeper';
import { CatalogData } from '@/core/content/data';
import { CATALOG_KEYS, catalogSignatureDer } from '@/core/content/envelope';
import { contentList, onContentList } from '@/core/content/list';
import { catalogTables } from '@/core/content/tables';
import type { DataFileRef } from '@/core/content/terms';
import { log } from '@/core/document/log';
import { PACK_SERVER } from '@/core/text/addresses';
import { useOnAppReturn } from '@/src/platform/app-state';
import { appVersion } from '@/src/platform/app-version';
import { verifyP256Native } from '@/src/platform/digests';
import { download } from '@/src/platform/downloads';
import { fetchText } from '@/src/platform/fetch-text';
import { files } from '@/src/platform/files';
import type { FilePath } from '@/src/platform/files.types';
import { stored } from '@/src/state/stored';

// A catalog adds voices and texts to the app. Checks for a new one each day.

const CATALOG_FOLDER = 'documents/catalog';
/** A hundred times its real size. The signature check needs the whole text in memory. */
const CATALOG_MAX_BYTES = 350_000;
const channel = stored('velmo.catalog.channel');

export const catalogData = new CatalogData(
  {
    async bring(address, name, { bytes, sha256 }) {
      const end = await download({ address, to: inFolder(name), bytes, sha256 }).end;
      return end.is === 'done' || end.is === 'wrong' ? end.is : 'unreachable';
    },
    read: (name) => files.readWhole(inFolder(name)),
    remove: (name) => files.remove(inFolder(name)),
    list: () => files.list(CATALOG_FOLDER).map(({ name }) => name),
    versions: stored('velmo.catalog.versions'),
    log,
  },
  PACK_SERVER,
);

/** Texts and timings of what the catalog adds, by the id of their layer or pack. */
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

/** Call this before loading the first screen, so that it already shows the catalog's content. */
export const startContentCatalog = () => keeper.start();

export function askContentCatalog(reason: CatalogReason) {
  // Without a key every catalog would be refused.
  if (Object.values(CATALOG_KEYS).some(Boolean)) void keeper.refresh(reason);
}

/** "test" shows new content before it is released to everybody. */
export function setCatalogChannel(wanted: CatalogChannel) {
  channel.update(() => wanted);
  keeper.setChannel(wanted);
  askContentCatalog('daily');
}

/** Whether the text of a layer was refused: retrying is useless until there is a new catalog. */
export const catalogTextRefused = (id: string) => isRefused(contentList().data.layers.get(id)?.text);

/** As `catalogTextRefused`, for the timings of a pack. */
export const catalogTablesRefused = (id: string) => isRefused(contentList().data.packs.get(id)?.cues);

export const useContentList = () => useSyncExternalStore(onContentList, contentList);

/** Checks for a new catalog once a day. */
export function CatalogSync() {
  const ask = () => askContentCatalog('daily');
  useEffect(ask, []);
  useOnAppReturn(ask);
  return null;
}

/** For screens that list content to choose from: checks for a new catalog when they open. */
export function useContentPickerAsk(enabled = true) {
  useEffect(() => {
    if (enabled) askContentCatalog('picker');
  }, [enabled]);
}

const inFolder = (name: string): FilePath => `${CATALOG_FOLDER}/${name}`;
const isRefused = (file: DataFileRef | undefined) => !file || catalogData.isRefused(file);
