import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { readHifz } from '@/core/hifz/document';
import { PERSON_DEVICE_KEY, readDeviceRecords, readPersonRecords } from '../records';
import { HIFZ_KEY, type KeyValueStore, PERSON_KEY, SETTINGS_KEY } from '../split-store';
import { readSettings, unreadableKey } from '../store';

// What phones hold, in a folder for each time at which it was taken. A change of what is stored adds a folder and
// leaves the others as they are: those texts still lie on phones.

const READERS: Record<string, (store: KeyValueStore) => unknown> = {
  [SETTINGS_KEY]: readSettings,
  [HIFZ_KEY]: readHifz,
  [PERSON_KEY]: readPersonRecords,
  [PERSON_DEVICE_KEY]: readDeviceRecords,
};

const folders = readdirSync(import.meta.dirname, { withFileTypes: true }).filter((each) =>
  each.isDirectory(),
);
const files = folders.flatMap(({ name }) =>
  readdirSync(join(import.meta.dirname, name)).map((file) => [name, file]),
);

function storeWith(key: string, text: string) {
  const texts = new Map([[key, text]]);
  const store: KeyValueStore = {
    get: (name) => texts.get(name) ?? null,
    set: (name, value) => void texts.set(name, value),
    remove: (name) => void texts.delete(name),
  };
  return { store, texts };
}

test.each(files)('what phones stored in %s is read whole: %s', (folder, file) => {
  const text = readFileSync(join(import.meta.dirname, folder, file), 'utf8');
  const key = file.replace(/\.json$/, '');
  const { store, texts } = storeWith(key, text);
  expect(READERS[key](store)).toMatchObject(JSON.parse(text));
  expect([...texts.keys()], 'nothing had to be set aside').toEqual([key]);
});

test('a record that is not understood is set aside before a save can take its place', () => {
  const lesson = { surah: 114, from: 1, to: 6, day: 20_700, mark: 'clean' };
  const text = JSON.stringify({ lessons: [lesson, { ...lesson, mark: 'a mark of tomorrow' }] });
  const { store, texts } = storeWith(HIFZ_KEY, text);
  expect(readHifz(store)?.lessons).toMatchObject([lesson]);
  expect(texts.get(unreadableKey(HIFZ_KEY))).toBe(text);
});
