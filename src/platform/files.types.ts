/** What the app keeps, and what the phone may clear whenever it needs room. */
type Root = 'documents' | 'cache';
export type FilePath = `${Root}/${string}`;

export type Entry = { name: string; folder: boolean; bytes: number };

export type Files = {
  /** In the browser, what lies in its database can be read only after this. */
  open(): Promise<void>;

  /** Size in bytes, or null where there is no file. */
  size(path: FilePath): number | null;
  /** The file's address for players, pictures, fonts and fetch. */
  address(path: FilePath): string;
  /** What lies in a folder; nothing when there is no such folder. */
  list(folder: Root | FilePath): Entry[];

  /** Null where there is no file. What was written as bytes is read as bytes. */
  readText(path: FilePath): string | null;
  /** Makes the folders that are missing, and replaces what was there. */
  writeText(path: FilePath, text: string): void;
  /** The text of a file that was downloaded. */
  readWhole(path: FilePath): Promise<string | null>;
  readBytes(path: FilePath): Promise<Uint8Array<ArrayBuffer> | null>;
  /** At most `length` bytes from `from` on, for files too large to be held whole. */
  readPart(path: FilePath, from: number, length: number): Promise<Uint8Array>;
  writeBytes(path: FilePath, bytes: Uint8Array<ArrayBuffer>): Promise<void>;

  /** Moves a file, also out of the cache, over one that may be there. */
  move(from: FilePath, to: FilePath): void;
  /** Removes a file, or a folder with all that is in it; nothing happens when there is none. */
  remove(path: FilePath): void;

  /** Room left on the phone in bytes, or null where nobody can tell. */
  room(): Promise<number | null>;
};

/** Names may come from a server: none may lead out of its folder. */
export function partsOf(path: string): string[] {
  const parts = path.split('/');
  const safe = parts.every((part) => /^[\w .-]+$/.test(part) && !/^\.+$/.test(part));
  if (!safe) throw new Error(`Not a file of the app: ${path}`);
  return parts;
}
