import { clearRestored, restoredStore } from '@/core/document/split-store';
import { type StoredAt, type StoredKey, storedIn } from '@/core/stored/keys';
import { sqliteStore } from '@/src/platform/key-value';
import { type Persisted, persisted } from './persisted';

const opened = new Map<string, Persisted<never>>();

/**
 * What the app has stored under a key of the table in `core/stored/keys.ts`, for screens and for work without one:
 *
 *     const hint = stored('velmo.hint.deck');
 *     hint.read() === 1;                                     hint.use() in a component
 *     hint.update(() => 1);                                  false when it couldn't be saved
 *
 * `of` names the one that is meant where a key has several.
 */
export function stored<Key extends StoredKey>(key: Key, of?: string): Persisted<StoredAt<Key>> {
  const name = `${key} ${of}`;
  const found = opened.get(name) ?? persisted(storedIn(sqliteStore, key, of));
  opened.set(name, found as Persisted<never>);
  return found as Persisted<StoredAt<Key>>;
}

/** True on a new phone until the user was asked what the old one allowed. */
export const restored = {
  read: () => restoredStore(sqliteStore),
  clear: () => clearRestored(sqliteStore),
};
