/** The phone may clear the cache whenever it needs room. */
type Root = 'documents' | 'cache';
export type FilePath = `${Root}/${string}`;

export type Entry = { name: string; folder: boolean; bytes: number };

export type Files = {
  /** Call this first: in the browser it loads the files from the database. */
  open(): Promise<void>;

  /** Size in bytes, or null if there is no file. */
  size(path: FilePath): number | null;
  /** The file's URL for players, images, fonts and `fetch`. */
  address(path: FilePath): string;
  /** The content of a folder. Empty if there is no such folder. */
  list(folder: Root | FilePath): Entry[];

  /** Null if there is no file. Not for files written as bytes. */
  readText(path: FilePath): string | null;
  /** Creates missing folders, and replaces an existing file. */
  writeText(path: FilePath, text: string): void;
  /** The text of a downloaded file. */
  readWhole(path: FilePath): Promise<string | null>;
  readBytes(path: FilePath): Promise<Uint8Array<ArrayBuffer> | null>;
  /** At most `length` bytes from `from` on, for files too large for memory. */
  readPart(path: FilePath, from: number, length: number): Promise<Uint8Array>;
  writeBytes(path: FilePath, bytes: Uint8Array<ArrayBuffer>): Promise<void>;

  /** Moves a file, also between the roots, and replaces an existing one. */
  move(from: FilePath, to: FilePath): void;
  /** Removes a file, or a folder with its content. Does nothing if there is none. */
  remove(path: FilePath): void;

  /** Free bytes on the phone, or null if unknown. */
  room(): Promise<number | null>;
};

/** Splits a path. Throws if it leads out of its folder, since names may come from a server. */
export function pathSegments(path: string): string[] {
  const parts = path.split('/');
  const safe = parts.every((part) => /^[\w .-]+$/.test(part) && !/^\.+$/.test(part));
  if (!safe) throw new Error(`Not a file of the app: ${path}`);
  return parts;
}
