import { type Keeper, keepDocument } from '@/core/document/keeper';
import type { KeyValueStore } from '@/core/document/split-store';
import { type StoredAt, type StoredKey, storedIn } from './keys';

export const storeOf = (texts: Map<string, string>): KeyValueStore => ({
  get: (key) => texts.get(key) ?? null,
  set: (key, value) => void texts.set(key, value),
  remove: (key) => void texts.delete(key),
});

/** For tests: a store that already holds these texts. */
export const inMemory =
  (texts = new Map<string, string>()) =>
  <Key extends StoredKey>(key: Key, of?: string): Keeper<StoredAt<Key>> =>
    keepDocument(storedIn(storeOf(texts), key, of));
