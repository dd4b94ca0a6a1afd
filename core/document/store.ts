import type { Settings } from './document';
import { type Fields, isFields } from './fields';
import { log } from './log';
import { migrateSettings } from './migrate';
import { type KeyValueStore, SETTINGS_KEY } from './split-store';

/** Where the first versions of the app kept their few settings. */
const LEGACY_KEY = 'velmo_config';

/**
 * The stored settings, the default ones where there are none, or null when the store can't tell: then it is read again
 * before the first save.
 */
export function readSettings(store: KeyValueStore): Settings | null {
  return readKept(store, SETTINGS_KEY, (stored) => migrateSettings(stored ?? parsed(store.get(LEGACY_KEY))));
}

export const saveSettings = (store: KeyValueStore, settings: Settings): boolean =>
  saveDocument(store, SETTINGS_KEY, settings);

/** What to ask again on a new phone, where permissions don't travel along. */
export function afterRestore({ setupComplete, followLocation }: Settings, restored: boolean) {
  const notifications = restored && setupComplete;
  return { notifications, location: notifications && followLocation };
}

export const unreadableKey = (key: string) => `${key}.unreadable`;

/**
 * What `read` makes of the JSON record under a key, null being none. A text that isn't understood whole is set aside
 * first, since the next save takes its place. Null when the store failed, also at setting aside: then nothing may be
 * saved there yet.
 */
export function readKept<Document>(
  store: KeyValueStore,
  key: string,
  read: (stored: Fields | null) => Document,
): Document | null {
  try {
    const text = store.get(key);
    const stored = parsed(text);
    const fields = isFields(stored) ? stored : null;
    const document = read(fields);
    if (text && !(fields && isStillIn(document, fields)) && store.get(unreadableKey(key)) !== text) {
      store.set(unreadableKey(key), text);
      log('unreadable-set-aside', key);
    }
    return document;
  } catch (error) {
    log('read-failed', `${key} ${error}`);
    return null;
  }
}

/** False when the store refused, which leaves the former document in place. */
export function saveDocument(store: KeyValueStore, key: string, document: unknown): boolean {
  try {
    store.set(key, JSON.stringify(document));
    return true;
  } catch {
    return false;
  }
}

/** Whether nothing that was stored got lost in reading it: an older app doesn't know all that a newer one writes. */
function isStillIn(document: unknown, stored: unknown): boolean {
  if (stored === null || stored === document) return true;
  if (Array.isArray(stored)) {
    const list = Array.isArray(document) ? document : [];
    return stored.length <= list.length && stored.every((value, at) => isStillIn(list[at], value));
  }
  const fields = isFields(document) ? document : {};
  return isFields(stored) && Object.entries(stored).every(([name, value]) => isStillIn(fields[name], value));
}

function parsed(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    return null;
  }
}
