import { contentList } from './list';
import { isReadable } from './tables';
import type { DataFileRef } from './terms';

type Versions = Readonly<Record<string, string>>;

/** Downloads data files into a folder, and reads them there. Each function may fail. */
export type CatalogDataPorts = {
  /** Downloads a file into the folder if it has the right digest. */
  bring(url: string, name: string, file: DataFileRef): Promise<'done' | 'wrong' | 'unreachable'>;
  read(name: string): Promise<string | null>;
  remove(name: string): void;
  list(): string[];
  /** The digest of the version in use, for each text and table of the catalog. Tells which old file belongs to what. */
  versions: { read(): Versions; update(change: () => Versions): boolean };
  log(event: string, detail: object): void;
};

/** A layer has a `text`; a pack has `cues`, which are the times of its ayahs, and those of its `words`. */
export type DataKind = 'text' | 'cues' | 'words';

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

  /** The file to read a text or table from: an old version until the new one is on the phone. */
  fileOf(id: string, kind: DataKind): DataFileRef | undefined {
    const key = keyOf(id, kind);
    const file = listedFiles().get(key);
    try {
      return file && this.versionInUse(key, file, this.ports.list());
    } catch (error) {
      this.ports.log('content-data-failed', { key, error: String(error) });
      return file;
    }
  }

  /** Deletes files that the content list no longer names. An old version stays until the new one is downloaded. */
  sweep() {
    const { ports } = this;
    try {
      const names = ports.list();
      const files = [...listedFiles()].map(([key, file]) => ({
        key,
        file,
        inUse: this.versionInUse(key, file, names),
      }));
      ports.versions.update(() => Object.fromEntries(files.map(({ key, inUse }) => [key, inUse.sha256])));
      const used = new Set(files.flatMap(({ file, inUse }) => [file, inUse].map(catalogDataName)));
      const gone = names.filter((name) => DATA_NAME.test(name) && !used.has(name));
      for (const name of gone) this.remove(name);
      if (gone.length > 0) ports.log('content-data-swept', { files: gone.length });
      for (const { key, file, inUse } of files) if (inUse !== file) void this.renew(key, file);
    } catch (error) {
      ports.log('content-data-sweep-failed', { error: String(error) });
    }
  }

  /** Downloads a new version. The old one stays if the new one can't be read. */
  private async renew(key: string, file: DataFileRef) {
    const text = await this.get(file);
    if (text === null) return;
    if (isReadable(key.split(' ')[1] as DataKind, text)) this.sweep();
    else this.refuse(file, 'shape');
  }

  private versionInUse(key: string, file: DataFileRef, stored: readonly string[]): DataFileRef {
    const old = { ...file, sha256: this.ports.versions.read()[key] ?? '' };
    const isOutdated = stored.includes(catalogDataName(old)) && !stored.includes(catalogDataName(file));
    return isOutdated ? old : file;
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

const keyOf = (id: string, kind: string) => `${id} ${kind}`;

/** The files of the content list, by `keyOf`. */
function listedFiles(): Map<string, DataFileRef> {
  const { packs, layers } = contentList().data;
  return new Map(
    [...packs, ...layers].flatMap(([id, files]) =>
      Object.entries(files).map(([kind, file]) => [keyOf(id, kind), file] as const),
    ),
  );
}
