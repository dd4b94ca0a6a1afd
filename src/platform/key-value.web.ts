import { type KeyValueStore, splitStore } from '@/core/document/split-store';
import { TRAVELLING_KEYS } from '@/core/stored/keys';

// SQLite can't answer at once in a browser, so both databases share the local storage, each under its own prefix.
const openDatabase = (name: string): KeyValueStore => ({
  get: (key) => localStorage.getItem(`${name}:${key}`),
  set: (key, value) => localStorage.setItem(`${name}:${key}`, value),
  remove: (key) => localStorage.removeItem(`${name}:${key}`),
});

export const sqliteStore = splitStore(openDatabase('travels'), openDatabase('device'), TRAVELLING_KEYS);

/** Tells when another tab has saved something. */
export const onStoredElsewhere = (notify: () => void) =>
  globalThis.window?.addEventListener('storage', notify);
