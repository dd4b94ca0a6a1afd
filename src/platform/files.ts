import { Directory, File, FileMode, Paths } from 'expo-file-system';
import { type Files, pathSegments } from './files.types';

export const files = {
  open: async () => {},

  size: (path) => {
    const found = file(path);
    return found.exists ? found.size : null;
  },
  address: (path) => file(path).uri,
  list: (path) => {
    const place = folder(path);
    if (!place.exists) return [];
    return place.list().map((entry) => {
      const inner = entry instanceof Directory;
      return { name: entry.name, folder: inner, bytes: inner ? 0 : entry.size };
    });
  },

  readText: (path) => {
    const found = file(path);
    return found.exists ? found.textSync() : null;
  },
  readWhole: async (path) => {
    const found = file(path);
    return found.exists ? found.text() : null;
  },
  writeText: (path, text) => withFolder(file(path)).write(text),
  readBytes: async (path) => {
    const found = file(path);
    return found.exists ? found.bytes() : null;
  },
  readPart: async (path, from, length) => {
    const opened = file(path).open(FileMode.ReadOnly); // else it would create a missing file
    try {
      opened.offset = from;
      return opened.readBytes(length);
    } finally {
      opened.close();
    }
  },
  writeBytes: async (path, bytes) => withFolder(file(path)).write(bytes),

  move: (from, to) => file(from).moveSync(withFolder(file(to)), { overwrite: true }),
  remove: (path) => {
    for (const found of [file(path), folder(path)]) if (found.exists) found.delete();
  },

  room: async () => Paths.availableDiskSpace,
} satisfies Files;

function place(path: string): [Directory, ...string[]] {
  const [root, ...parts] = pathSegments(path);
  return [root === 'cache' ? Paths.cache : Paths.document, ...parts];
}

const file = (path: string) => new File(...place(path));
const folder = (path: string) => new Directory(...place(path));

function withFolder(target: File) {
  target.parentDirectory.create({ intermediates: true, idempotent: true });
  return target;
}
