import type { KeyValueStore } from '@/core/document/split-store';
import { openStoredDocument, type StoredDocument } from '@/core/document/stored-document';
import { type StoredKey, type StoredValue, storedDocumentPort } from './keys';

export const createMemoryStore = (texts: Map<string, string>): KeyValueStore => ({
  get: (key) => texts.get(key) ?? null,
  set: (key, value) => void texts.set(key, value),
  remove: (key) => void texts.delete(key),
});

/** For tests: a store that already holds these texts. */
export const memoryStorage =
  (texts = new Map<string, string>()) =>
  <Key extends StoredKey>(key: Key, of?: string): StoredDocument<StoredValue<Key>> =>
    openStoredDocument(storedDocumentPort(createMemoryStore(texts), key, of));
