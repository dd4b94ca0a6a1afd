import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { CatalogChannel } from '@/core/content/catalog-keeper';
import type { QuranPack } from '@/core/content/terms';
import { signature } from '../tools/keys.mjs';
import type { Service } from './service';

type Entry = { data?: Record<string, string> };
type Catalog = { serial: number; issued: string; packs: Entry[]; layers: (Entry & { source: object })[] };

/** The content that the pack server adds to the app's own. Increase its serial with each change. */
const CATALOG = 'services/catalog.json';

/** Signs the catalog for each request, so that a change of the file shows at once. */
export const catalog =
  (packs: string): Service =>
  async (_, { pathname }) => {
    const [served, test] = /^\/catalog\/v1\/quran(-test)?\.json$/.exec(pathname) ?? [];
    if (!served) return null;
    const envelope = signedCatalog(await readCatalog(packs), test ? 'test' : 'live');
    return Response.json(envelope, { headers: { 'cache-control': 'no-cache' } });
  };

/** The signed form that the app accepts. Apps on another channel refuse it. */
export function signedCatalog(content: object, channel: CatalogChannel = 'live') {
  const payload = JSON.stringify({ format: 1, channel, ...content });
  return { keyId: 'c1', signature: signature('catalog', payload, 'ieee-p1363'), payload };
}

/** The voices that the catalog adds. */
export const addedPacks = (): QuranPack[] => JSON.parse(readFileSync(CATALOG, 'utf8')).packs;

/** Adds to the catalog the size and digest of each data file. */
export async function readCatalog(packs: string, file = CATALOG) {
  const catalog: Catalog = JSON.parse(await readFile(file, 'utf8'));
  return {
    ...catalog,
    packs: await Promise.all(catalog.packs.map((pack) => withData(pack, packs))),
    layers: await Promise.all(
      catalog.layers.map(async (layer) => {
        const text = await readFile(join(packs, layer.data?.text ?? ''), 'utf8');
        const { sha256 } = JSON.parse(text);
        const source = { ...layer.source, sha256 };
        return { ...(await withData(layer, packs)), source, bytes: Buffer.byteLength(text) };
      }),
    ),
  };
}

async function withData<Given extends Entry>({ data = {}, ...entry }: Given, packs: string) {
  const files = Object.entries(data).map(async ([name, path]) => {
    const content = await readFile(join(packs, path));
    const sha256 = createHash('sha256').update(content).digest('hex');
    return [name, { path, bytes: content.length, sha256 }] as const;
  });
  return { ...entry, data: Object.fromEntries(await Promise.all(files)) };
}
