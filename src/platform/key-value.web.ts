import { type KeyValueStore, splitStore } from '@/core/document/split-store';
import { TRAVELLING_KEYS } from '@/core/stored/keys';

// SQLite isn't synchronous in a browser, so both databases use the local storage, each with its own prefix.
const openDatabase = (name: string): KeyValueStore => ({
  get: (key) => localStorage.getItem(`${name}:${key}`),
  set: (key, value) => localStorage.setItem(`${name}:${key}`, value),
  remove: (key) => localStorage.removeItem(`${name}:${key}`),
});

export const sqliteStore = splitStore(openDatabase('travels'), openDatabase('device'), TRAVELLING_KEYS);

/** Notifies when another tab has saved something. */
export const onOtherTabSaved = (notify: () => void) => globalThis.window?.addEventListener('storage', notify);
