import { createStore, entries, promisifyRequest } from 'idb-keyval';
import { log } from '@/core/document/log';
import { type Entry, type Files, pathSegments } from './files.types';

/** Texts are kept in memory, to be read synchronously. A blob is only a handle, which needs no memory. */
type Content = string | Blob;

const database = createStore('velmo-files', 'files');
const held = new Map<string, Content>();
const addresses = new Map<Content, string>();

export const files = {
  open: async () => {
    for (const [path, content] of await entries<string, Content>(database)) held.set(path, content);
  },

  size: (path) => {
    const content = held.get(checked(path));
    return content === undefined ? null : sizeOf(content);
  },
  address: (path) => {
    const content = held.get(checked(path));
    if (content === undefined) return '';
    const address = addresses.get(content) ?? URL.createObjectURL(blobOf(content));
    addresses.set(content, address);
    return address;
  },
  list: (folder) => {
    const inside = `${checked(folder)}/`;
    const found = new Map<string, Entry>();
    for (const [path, content] of held) {
      if (!path.startsWith(inside)) continue;
      const [name, ...deeper] = path.slice(inside.length).split('/');
      const isFolder = deeper.length > 0;
      found.set(name, { name, folder: isFolder, bytes: isFolder ? 0 : sizeOf(content) });
    }
    return [...found.values()];
  },

  readText: (path) => {
    const content = held.get(checked(path));
    if (content instanceof Blob) throw new Error(`Written as bytes: ${path}`);
    return content ?? null;
  },
  readWhole: async (path) => {
    const content = held.get(checked(path));
    return content === undefined ? null : new Blob([content]).text();
  },
  writeText: (path, text) => {
    changeSoon({ [checked(path)]: text });
  },
  readBytes: async (path) => {
    const content = held.get(checked(path));
    return content === undefined ? null : new Uint8Array(await new Blob([content]).arrayBuffer());
  },
  readPart: async (path, from, length) => {
    const part = new Blob([held.get(checked(path)) ?? '']).slice(from, from + length);
    return new Uint8Array(await part.arrayBuffer());
  },
  writeBytes: (path, bytes) => change({ [checked(path)]: new Blob([bytes]) }),

  move: (from, to) => {
    const content = held.get(checked(from));
    if (content === undefined) throw new Error(`No such file: ${from}`);
    changeSoon({ [from]: null, [checked(to)]: content });
  },
  remove: (path) => {
    const inside = `${checked(path)}/`;
    const gone = [...held.keys()].filter((each) => each === path || each.startsWith(inside));
    changeSoon(Object.fromEntries(gone.map((each) => [each, null])));
  },

  room: async () => {
    const { quota, usage = 0 } = (await navigator.storage?.estimate()) ?? {};
    return quota === undefined ? null : quota - usage;
  },
} satisfies Files;

const blobOf = (content: Content) => (content instanceof Blob ? content : new Blob([content]));
const sizeOf = (content: Content) => blobOf(content).size;

function checked(path: string) {
  pathSegments(path);
  return path;
}

/** For callers that don't wait. If saving fails, the change lasts until the page is closed. */
const changeSoon = (contents: Record<string, Content | null>) =>
  void change(contents).catch((error) => log('files-not-saved', error));

/** Applies the changes at once, then saves them in one transaction. Null removes a file. Rejects if saving fails. */
function change(contents: Record<string, Content | null>): Promise<void> {
  for (const [path, content] of Object.entries(contents)) {
    if (content === null) held.delete(path);
    else held.set(path, content);
  }
  return database('readwrite', (store) => {
    for (const [path, content] of Object.entries(contents)) {
      if (content === null) store.delete(path);
      else store.put(content, path);
    }
    return promisifyRequest(store.transaction);
  });
}
