import { clearRestored, restoredStore } from '@/core/document/split-store';
import { type StoredKey, type StoredValue, storedDocumentPort } from '@/core/stored/keys';
import { sqliteStore } from '@/src/platform/key-value';
import { createPersistedState, type PersistedState } from './persisted-state';

const opened = new Map<string, PersistedState<never>>();

/**
 * The document under a key of the table in `core/stored/keys.ts`:
 *
 *     const hint = stored('velmo.hint.deck');
 *     hint.read() === 1;                                     hint.use() in a component
 *     hint.update(() => 1);                                  false when it couldn't be saved
 *
 * `of` completes a key that has several documents, such as one for each masjid.
 */
export function stored<Key extends StoredKey>(key: Key, of?: string): PersistedState<StoredValue<Key>> {
  const name = `${key} ${of}`;
  const found = opened.get(name) ?? createPersistedState(storedDocumentPort(sqliteStore, key, of));
  opened.set(name, found as PersistedState<never>);
  return found as PersistedState<StoredValue<Key>>;
}

/** True on a new phone until the user was asked for the permissions that the old one had. */
export const restored = {
  read: () => restoredStore(sqliteStore),
  clear: () => clearRestored(sqliteStore),
};
