import * as disk from 'node:fs';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { Device } from './device';
import { Native } from './native';
import { receive, request } from './network';

/** What the app stores: files, short texts by key, and secrets. */
export function makeStorage(device: Device) {
  const secrets = new Map<string, string>();
  const expo = () => ({
    ExpoSQLite: keyValueStore(device),
    FileSystem: fileSystem(device),
    ExpoSecureStore: {
      getValueWithKeySync: (key: string) => secrets.get(key) ?? null,
      setValueWithKeyAsync: async (value: string, key: string) => void secrets.set(key, value),
      deleteValueWithKeyAsync: async (key: string) => void secrets.delete(key),
    },
  });
  return { expo };
}

/** Understands the few SQL statements of expo-sqlite's key-value store. */
function keyValueStore({ texts }: Device) {
  class NativeDatabase {
    initSync() {}
    execSync() {}
    prepareSync(statement: NativeStatement, sentence: string) {
      statement.sentence = sentence.trim();
    }
  }
  class NativeStatement {
    sentence = '';
    private answer: unknown[][] = [];
    runSync(_: NativeDatabase, values: Record<string, string>) {
      const [key, value] = Object.values(values);
      const held = texts.get(key);
      this.answer = [];
      if (this.sentence.startsWith('INSERT')) texts.set(key, value);
      else if (this.sentence.startsWith('DELETE')) texts.delete(key);
      else if (this.sentence.startsWith('PRAGMA')) this.answer = [[0]];
      else if (held !== undefined) this.answer = [[held]];
      return { lastInsertRowId: 0, changes: 1, firstRowValues: this.answer[0] ?? [] };
    }
    getColumnNamesSync() {
      return [this.sentence.startsWith('PRAGMA') ? 'user_version' : 'value'];
    }
    getAllSync() {
      return this.answer;
    }
    stepSync() {
      return this.answer.shift();
    }
    resetSync() {}
    finalizeSync() {}
  }
  return { NativeDatabase, NativeStatement, defaultDatabaseDirectory: '/databases' };
}

function fileSystem(device: Device) {
  const { folder } = device;
  const root = pathToFileURL(folder).href;
  class Entry extends Native {
    uri: string;
    constructor(...parts: (string | Entry)[]) {
      super();
      const [first, ...others] = parts.map((part) => (part instanceof Entry ? part.uri : part));
      this.uri = [first.replace(/\/$/, ''), ...others.map(encodeURI)].join('/');
    }
    get path() {
      return fileURLToPath(this.uri);
    }
    get exists() {
      return disk.existsSync(this.path);
    }
    validatePath() {}
    delete() {
      disk.rmSync(this.path, { recursive: true });
    }
  }
  class FileSystemFile extends Entry {
    get size() {
      return disk.statSync(this.path).size;
    }
    textSync() {
      return disk.readFileSync(this.path, 'utf8');
    }
    async text() {
      return this.textSync();
    }
    async bytes() {
      return new Uint8Array(disk.readFileSync(this.path));
    }
    write(content: string | Uint8Array, options?: { encoding: 'base64' }) {
      return disk.writeFileSync(this.path, content, options?.encoding);
    }
    moveSync(to: Entry) {
      return disk.renameSync(this.path, to.path);
    }
    open() {
      const whole = disk.readFileSync(this.path);
      return {
        offset: 0,
        close() {},
        readBytes(length: number) {
          return new Uint8Array(whole.subarray(this.offset, this.offset + length));
        },
      };
    }
  }
  class FileSystemDirectory extends Entry {
    create() {
      return disk.mkdirSync(this.path, { recursive: true });
    }
    listAsRecords() {
      const entries = disk.readdirSync(this.path, { withFileTypes: true });
      return entries.map((entry) => ({ isDirectory: entry.isDirectory(), uri: `${this.uri}/${entry.name}` }));
    }
  }
  class FileSystemDownloadTask extends Native {
    private readonly ended = new AbortController();
    async pause() {
      this.ended.abort();
    }
    async start(address: string, to: Entry) {
      const answer = await request(device, address, { signal: this.ended.signal });
      if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
      const content = new Uint8Array(await device.clock.during(answer.arrayBuffer()));
      await receive(device, content.length, this.ended.signal);
      disk.writeFileSync(to.path, content);
      return to.uri;
    }
    release() {}
  }
  return {
    FileSystemFile,
    FileSystemDirectory,
    FileSystemDownloadTask,
    FileSystemUploadTask: Native,
    documentDirectory: root,
    cacheDirectory: `${root}/cache`,
    availableDiskSpace: 10 ** 10,
  };
}
