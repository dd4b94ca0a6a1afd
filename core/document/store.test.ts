import { describe, expect, test } from 'vitest';
import { storedDocumentPort, TRAVELLING_KEYS } from '@/core/stored/keys';
import { defaultSettings, type Settings } from './document';
import {
  clearRestored,
  DEVICE_MARK_KEY,
  HIFZ_KEY,
  type KeyValueStore,
  PERSON_KEY,
  RESTORED_KEY,
  restoredStore,
  SETTINGS_KEY,
  SPLIT_MARK_KEY,
  splitStore,
} from './split-store';
import { afterRestore, unreadableKey } from './store';

const chicago: Settings = {
  ...defaultSettings(),
  setupComplete: true,
  followLocation: true,
  location: { label: 'Chicago', lat: 41.85, lng: -87.65 },
};
const stored = JSON.stringify(chicago);
const older = JSON.stringify({ ...chicago, location: { label: 'Boston', lat: 42.36, lng: -71.06 } });

const settingsIn = (store: KeyValueStore) => storedDocumentPort(store, SETTINGS_KEY);
const readSettings = (store: KeyValueStore) => settingsIn(store).load();
const saveSettings = (store: KeyValueStore, settings: Settings) => settingsIn(store).save(settings);

/** The two databases of a phone. The `failing`th call that reaches them throws. */
function phone(travels: Record<string, string> = {}, device: Record<string, string> = {}) {
  const databases = [travels, device].map((texts) => new Map(Object.entries(texts)));
  const [travelling, own] = databases as [Map<string, string>, Map<string, string>];
  const start = (failing = Number.POSITIVE_INFINITY) => {
    let calls = 0;
    const open = (texts: Map<string, string>): KeyValueStore => {
      const call = <Answer>(answer: () => Answer) => {
        calls += 1;
        if (calls === failing) throw new Error('database is locked');
        return answer();
      };
      return {
        get: (key) => call(() => texts.get(key) ?? null),
        set: (key, value) => call(() => void texts.set(key, value)),
        remove: (key) => call(() => void texts.delete(key)),
      };
    };
    return splitStore(open(travelling), open(own), TRAVELLING_KEYS);
  };
  return { travelling, own, start };
}

describe('the two databases', () => {
  test('of a fresh phone are marked, and nothing counts as restored', () => {
    const { start, travelling, own } = phone();
    const store = start();
    expect(readSettings(store)).toEqual(defaultSettings());
    expect([...travelling, ...own]).toEqual([
      [SPLIT_MARK_KEY, '1'],
      [DEVICE_MARK_KEY, '1'],
    ]);
    expect(restoredStore(store)).toBe(false);
  });

  test('take over what stood in one database, and never older than what is there', () => {
    const { start, travelling, own } = phone(
      { [SETTINGS_KEY]: stored },
      { [SETTINGS_KEY]: older, [PERSON_KEY]: '{}' },
    );
    const store = start();
    expect(readSettings(store)).toEqual(chicago);
    expect(travelling.get(PERSON_KEY)).toBe('{}');
    store.set('velmo.notices', 'planned');
    expect(own.get('velmo.notices')).toBe('planned');
    store.remove(SETTINGS_KEY);
    expect(readSettings(store)).toEqual(defaultSettings());
  });

  test('know a new phone by its missing mark, until the questions are asked', () => {
    const { start } = phone({ [SETTINGS_KEY]: stored, [SPLIT_MARK_KEY]: '1' });
    let store = start();
    expect(readSettings(store)).toEqual(chicago);
    store = start();
    expect(afterRestore(chicago, restoredStore(store))).toEqual({
      notifications: true,
      location: true,
    });
    clearRestored(store);
    store = start();
    expect(readSettings(store)).toEqual(chicago);
    expect(afterRestore(chicago, restoredStore(store))).toEqual({
      notifications: false,
      location: false,
    });
  });
});

test.each(['{"schemaVersion":3,', '7', 'null', '[]'])(
  '%s is set aside, and the legacy record read',
  (broken) => {
    const legacy = JSON.stringify({ setupComplete: true, latitude: 41.85, longitude: -87.65, calcMethod: 1 });
    const { start, own } = phone({ [SETTINGS_KEY]: broken }, { velmo_config: legacy });
    const store = start();
    expect(readSettings(store)).toMatchObject({
      setupComplete: true,
      location: { lat: 41.85 },
      method: 'karachi',
    });
    expect(saveSettings(store, chicago)).toBe(true);
    expect(own.get(unreadableKey(SETTINGS_KEY))).toBe(broken);
    expect(readSettings(start())).toEqual(chicago);
  },
);

test('of two unreadable texts the one of which more would be lost stays set aside', () => {
  const { start, travelling, own } = phone();
  const lesson = (day: number, mark = 'clean') => ({ surah: 2, from: 1 + (day % 286), to: 286, day, mark });
  const year = Array.from({ length: 365 }, (_, day) => lesson(day));
  const cutOff = JSON.stringify({ lessons: year }).slice(0, -1);
  const oddMark = JSON.stringify({ lessons: [...year, lesson(365, 'odd')] });
  const asideAfter = (text: string) => {
    travelling.set(HIFZ_KEY, text);
    storedDocumentPort(start(), HIFZ_KEY).load();
    return own.get(unreadableKey(HIFZ_KEY));
  };
  expect(asideAfter(oddMark)).toBe(oddMark);
  expect(asideAfter(cutOff)).toBe(cutOff);
  expect(asideAfter(oddMark)).toBe(cutOff);
});

describe('whichever single call to the databases fails', () => {
  const everyCall = Array.from({ length: 16 }, (_, n) => n + 1);
  const marks = { [SPLIT_MARK_KEY]: '1' };

  test.each([
    ['on a phone in use', marks, { [SETTINGS_KEY]: older, [DEVICE_MARK_KEY]: '1' }],
    ['on a new phone', marks, {}],
    ['before the databases were split', null, { [SETTINGS_KEY]: stored }],
  ])('%s, the settings are read, or known to be unread and read again', (_where, travels, device) => {
    for (const failing of everyCall) {
      const { start } = phone(travels ? { ...travels, [SETTINGS_KEY]: stored } : {}, device);
      const store = start(failing);
      expect(readSettings(store) ?? readSettings(store)).toEqual(chicago);
      const restored = !!travels && !(DEVICE_MARK_KEY in device);
      const next = start();
      readSettings(next);
      expect(next.get(RESTORED_KEY)).toBe(restored ? '1' : null);
    }
  });

  test('what is unreadable is set aside before anything may take its place', () => {
    for (const failing of everyCall) {
      const { start, own } = phone({ ...marks, [SETTINGS_KEY]: '{"cut off' }, { [DEVICE_MARK_KEY]: '1' });
      const port = settingsIn(start(failing));
      expect(port.load() ?? port.load()).toEqual(defaultSettings());
      expect(port.save(chicago) || port.save(chicago)).toBe(true);
      expect(own.get(unreadableKey(SETTINGS_KEY))).toBe('{"cut off');
    }
  });

  test('on a full phone the settings of another version are read, and nothing takes their place', () => {
    const newer = JSON.stringify({ ...chicago, later: 'unknown' });
    const texts = new Map([[SETTINGS_KEY, newer]]);
    const full = () => {
      throw new Error('database or disk is full');
    };
    const port = settingsIn({ get: (key) => texts.get(key) ?? null, set: full, remove: full });
    expect(port.load()).toEqual(chicago);
    expect(port.save(defaultSettings())).toBe(false);
    expect(texts.get(SETTINGS_KEY)).toBe(newer);
  });

  test('a refused save leaves the former settings', () => {
    const { start } = phone({ ...marks, [SETTINGS_KEY]: stored }, { [DEVICE_MARK_KEY]: '1' });
    expect(saveSettings(start(3), defaultSettings())).toBe(false);
    expect(readSettings(start())).toEqual(chicago);
  });
});
