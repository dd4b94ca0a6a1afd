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

const lesson = { surah: 114, from: 1, to: 6, day: 20_700, mark: 'clean' };
const fasts = { keptForLater: ['2026-02-20'], daysOffSince: null, madeUp: [] };

/** What a newer version may store, and what is read of it. */
test.each<[string, string, object, object]>([
  [
    'a lesson with an unknown mark',
    HIFZ_KEY,
    { lessons: [lesson, { ...lesson, mark: 'new' }] },
    { lessons: [lesson] },
  ],
  ['lessons in another form', HIFZ_KEY, { lessons: { 20700: lesson } }, { lessons: [] }],
  ['a day of revision with an unknown mark', HIFZ_KEY, { rev: { 20700: { recent: 'new' } } }, { rev: {} }],
  ['what stumbled, in another form', HIFZ_KEY, { again: [lesson] }, { again: {} }],
  [
    'a fast with another form of date',
    PERSON_KEY,
    { fasts: { ...fasts, madeUp: ['1447-09-02 AH'] } },
    { fasts },
  ],
  ['a choice that came later', SETTINGS_KEY, { method: 'new' }, { method: 'mwl' }],
  [
    'a setting that came later',
    SETTINGS_KEY,
    { schemaVersion: 4, school: 'shafii', moon: { sighting: 'local' } },
    { school: 'shafii' },
  ],
])('%s is set aside before a save can take its place', (_, key, newer, read) => {
  const text = JSON.stringify(newer);
  const { store, texts } = storeWith(key, text);
  expect(READERS[key](store)).toMatchObject(read);
  expect(texts.get(unreadableKey(key))).toBe(text);
});
