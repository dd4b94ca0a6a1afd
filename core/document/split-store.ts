/** Texts under keys, read and written at once. Each operation may throw when its database fails. */
export type KeyValueStore = {
  get: (key: string) => string | null;
  set: (key: string, value: string) => void;
  remove: (key: string) => void;
};

export const SETTINGS_KEY = 'velmo.settings';
export const HIFZ_KEY = 'velmo.hifz.v1';
export const PERSON_KEY = 'velmo.person.v1';

/** In the travelling database, once it holds all that travels. */
export const SPLIT_MARK_KEY = 'velmo.store.split';
/** In the device database, once it has met a split travelling one. */
export const DEVICE_MARK_KEY = 'velmo.store.device';
/** In the device database, while a restore still waits for its questions. */
export const RESTORED_KEY = 'velmo.store.restored';

const MARK = '1';

/**
 * Combines two databases into one store: one travels to a new phone, the other stays on the device. Old versions kept
 * everything in the device database, so the first use copies what travels. If the travelling database has its mark and
 * the device database doesn't, the data was restored from another phone.
 */
export function splitStore(
  travelling: KeyValueStore,
  device: KeyValueStore,
  travellingKeys: readonly string[],
): KeyValueStore {
  let split = false;
  let attempted = false;

  const travels = (key: string) => {
    if (!travellingKeys.includes(key)) return false;
    if (!attempted) {
      attempted = true;
      try {
        firstUse();
      } catch {} // the next start tries again; until then absent values are read from the device
    }
    return true;
  };

  function firstUse() {
    if (travelling.get(SPLIT_MARK_KEY) === MARK) {
      split = true;
      if (device.get(DEVICE_MARK_KEY) === MARK) return;
      device.set(RESTORED_KEY, MARK);
      device.set(DEVICE_MARK_KEY, MARK);
      return;
    }
    for (const key of travellingKeys) {
      const value = device.get(key);
      if (value === null) continue;
      if (travelling.get(key) === null) travelling.set(key, value);
      if (travelling.get(key) === null) return;
    }
    // The device first: the other way round, a failure between the two would look like a restore.
    device.set(DEVICE_MARK_KEY, MARK);
    travelling.set(SPLIT_MARK_KEY, MARK);
    split = true;
  }

  /** The device's copy, as long as it is the only one. Later it is out of date. */
  const copyBeforeSplit = (key: string) => (device.get(DEVICE_MARK_KEY) === MARK ? null : device.get(key));

  return {
    get: (key) => {
      if (!travels(key)) return device.get(key);
      let value: string | null;
      try {
        value = travelling.get(key);
      } catch (error) {
        const copy = copyBeforeSplit(key);
        if (copy === null) throw error; // not "absent": the value may well be there
        return copy;
      }
      return value ?? (split ? null : device.get(key));
    },
    set: (key, value) => (travels(key) ? travelling : device).set(key, value),
    remove: (key) => {
      if (travels(key)) travelling.remove(key);
      device.remove(key);
    },
  };
}

export function restoredStore(store: KeyValueStore): boolean {
  try {
    return store.get(RESTORED_KEY) === MARK;
  } catch {
    return false;
  }
}

export function clearRestored(store: KeyValueStore): void {
  try {
    store.remove(RESTORED_KEY);
  } catch {} // the questions come once more at the next start
}
