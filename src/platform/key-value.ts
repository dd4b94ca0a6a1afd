import { SQLiteStorage, Storage } from 'expo-sqlite/kv-store';
import { type KeyValueStore, splitStore } from '@/core/document/split-store';
import { TRAVELLING_KEYS } from '@/core/stored/keys';

/** The phone's backup contains only this file, so its records move to a new phone. */
const TRAVELLING_DB = 'velmo-travels.db';

const textsOf = (database: SQLiteStorage): KeyValueStore => ({
  get: (key) => database.getItemSync(key),
  set: (key, value) => database.setItemSync(key, value),
  remove: (key) => void database.removeItemSync(key),
});

/** The app's key-value store. */
export const sqliteStore = splitStore(
  textsOf(new SQLiteStorage(TRAVELLING_DB)),
  textsOf(Storage),
  TRAVELLING_KEYS,
);

/** Does nothing: only a browser has other tabs that save. */
export function onOtherTabSaved(_tell: () => void) {}
