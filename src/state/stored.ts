import { clearRestored, restoredStore } from '@/core/document/split-store';
import { type StoredAt, type StoredKey, storedIn } from '@/core/stored/keys';
import { sqliteStore } from '@/src/platform/key-value';
import { type Persisted, persisted } from './persisted';

const opened = new Map<string, Persisted<never>>();

/**
 * The document under a key of the table in `core/stored/keys.ts`:
 *
 *     const hint = stored('velmo.hint.deck');
 *     hint.read() === 1;                                     hint.use() in a component
 *     hint.update(() => 1);                                  false when it couldn't be saved
 *
 * `of` completes a key that has several documents, such as one for each masjid.
 */
export function stored<Key extends StoredKey>(key: Key, of?: string): Persisted<StoredAt<Key>> {
  const name = `${key} ${of}`;
  const found = opened.get(name) ?? persisted(storedIn(sqliteStore, key, of));
  opened.set(name, found as Persisted<never>);
  return found as Persisted<StoredAt<Key>>;
}

/** True on a new phone until the user was asked for the permissions that the old one had. */
export const restored = {
  read: () => restoredStore(sqliteStore),
  clear: () => clearRestored(sqliteStore),
};
