import { contentList } from './list';
import type { ContentList } from './merge';
import type { DataFileRef } from './terms';

/** Downloads data files into a folder, and reads them there. Each function may fail. */
export type CatalogDataPorts = {
  /** Downloads a file into the folder if it has the right digest. */
  bring(url: string, name: string, file: DataFileRef): Promise<'done' | 'wrong' | 'unreachable'>;
  read(name: string): Promise<string | null>;
  remove(name: string): void;
  list(): string[];
  log(event: string, detail: object): void;
};

const DATA_NAME = /^[0-9a-f]{64}\.json$/;

export const catalogDataName = ({ sha256 }: DataFileRef) => `${sha256}.json`;
export const catalogDataUrl = (base: string, { path, sha256 }: DataFileRef) =>
  `${base.replace(/\/$/, '')}/${path}?h=${sha256.slice(0, 12)}`;

/**
 * The texts and timings of what a catalog adds. Downloads each file once, saves it under its digest, and refuses it if
 * the digest is another than in the catalog.
 */
export class CatalogData {
  private readonly waiting = new Map<string, Promise<string | null>>();
  private readonly refusedHashes = new Set<string>();

  constructor(
    private readonly ports: CatalogDataPorts,
    private readonly base: string,
  ) {}

  /** The file's text. Null if it can't be downloaded or was refused. */
  async get(file: DataFileRef): Promise<string | null> {
    if (this.isRefused(file)) return null;
    const asked = this.waiting.get(file.sha256);
    if (asked) return asked;
    const text = this.find(file).finally(() => this.waiting.delete(file.sha256));
    this.waiting.set(file.sha256, text);
    return text;
  }

  /** A refused file stays refused until there is a new catalog. After a failed download another try may work. */
  isRefused(file: DataFileRef): boolean {
    return this.refusedHashes.has(file.sha256);
  }

  refuse(file: DataFileRef, why: 'wrong' | 'shape') {
    this.refusedHashes.add(file.sha256);
    this.ports.log('content-data-refused', { path: file.path, why });
    this.remove(catalogDataName(file));
    return null;
  }

  forgetRefused() {
    this.refusedHashes.clear();
  }

  /**
   * Downloads the new versions of the stored files, before a new catalog is accepted: a text that is on the phone would
   * else be missing without a network. False if one can't be had.
   */
  async renew({ data }: ContentList): Promise<boolean> {
    this.forgetRefused();
    const stored = new Set(this.ports.list());
    const next = filesOf(data);
    const old = [...filesOf(contentList().data)].filter(([, file]) => stored.has(catalogDataName(file)));
    const renewed = old.flatMap(([key]) => next.get(key) ?? []).map((file) => this.get(file));
    return (await Promise.all(renewed)).every((text) => text !== null);
  }

  /** Deletes files that the content list no longer names. */
  sweep() {
    const named = new Set([...filesOf(contentList().data).values()].map(catalogDataName));
    try {
      const gone = this.ports.list().filter((name) => DATA_NAME.test(name) && !named.has(name));
      for (const name of gone) this.remove(name);
      if (gone.length > 0) this.ports.log('content-data-swept', { files: gone.length });
    } catch (error) {
      this.ports.log('content-data-sweep-failed', { error: String(error) });
    }
  }

  private async find(file: DataFileRef): Promise<string | null> {
    const { ports, base } = this;
    const name = catalogDataName(file);
    try {
      const stored = await ports.read(name);
      if (stored !== null) return stored;
      const end = await ports.bring(catalogDataUrl(base, file), name, file);
      if (end === 'wrong') return this.refuse(file, end);
      if (end === 'done') return await ports.read(name);
    } catch (error) {
      ports.log('content-data-failed', { name, error: String(error) });
    }
    return null;
  }

  private remove(name: string) {
    try {
      this.ports.remove(name);
    } catch (error) {
      this.ports.log('content-data-not-removed', { name, error: String(error) });
    }
  }
}

/** The files of all packs and layers, by the id of theirs and what they hold. */
const filesOf = ({ packs, layers }: ContentList['data']): Map<string, DataFileRef> =>
  new Map(
    [...packs, ...layers].flatMap(([id, data]) =>
      Object.entries(data).map(([holds, file]) => [`${id} ${holds}`, file] as const),
    ),
  );
