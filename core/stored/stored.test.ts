import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { planDayOf } from '@/core/document/plan';
import { PERSON_DEVICE_KEY } from '@/core/document/records';
import { HIFZ_KEY, PERSON_KEY, SETTINGS_KEY } from '@/core/document/split-store';
import { unreadableKey } from '@/core/document/store';
import { STAGE_KINDS } from '@/core/document/terms';
import { prayersAt } from '@/core/document/updaters';
import { hifzDay } from '@/core/hifz/day';
import { migrateLessons } from '@/core/hifz/records';
import { hifzJuzCells } from '@/core/hifz/side-view';
import { comingCards } from '@/core/home/coming-up';
import { dayPages } from '@/core/home/day-pages';
import { stageView } from '@/core/home/stage-view';
import { planCardView } from '@/core/plans/card';
import { createI18n } from '@/core/text/i18n';
import { memoryStorage } from './in-memory';
import { STORED_DOCUMENTS, type StoredKey } from './keys';

const keys = Object.keys(STORED_DOCUMENTS) as StoredKey[];

test.each(keys)('%s can be read whatever is stored there, and nothing of that gets lost', (key) => {
  for (const text of ['{"cut off', 'null', '1234', '[]', '{}', '"x"', '[{"x":1}]', '{"x":{"y":[1]}}']) {
    const texts = new Map([[key as string, text]]);
    const kept = memoryStorage(texts)(key);
    const read = kept.read();
    expect(kept.update(() => structuredClone(read) as never)).toBe(true);
    expect(memoryStorage(texts)(key).read()).toEqual(read);
    // Nothing is lost: it is still in the saved text, or was set aside.
    expect([...texts.values()].join()).toContain(text.slice(1, -1));
  }
});

// Real stored texts, in a folder for each month: long documents in their own files, short ones in `others.json`. When
// the stored form changes, add a folder and leave the old ones: phones still hold those texts.

const folders = readdirSync(import.meta.dirname, { withFileTypes: true }).filter((each) =>
  each.isDirectory(),
);
const samples = folders.flatMap(({ name: folder }) =>
  readdirSync(join(import.meta.dirname, folder)).flatMap((file) => {
    const text = readFileSync(join(import.meta.dirname, folder, file), 'utf8');
    const texts: Record<string, string> =
      file === 'others.json' ? JSON.parse(text) : { [file.replace(/\.json$/, '')]: text };
    return Object.entries(texts).map(([key, stored]) => [folder, key as StoredKey, stored] as const);
  }),
);

const i18n = createI18n();
const IFTAR = new Date('2026-02-25T18:00Z');
const textOf = (key: StoredKey) => samples.find(([, sampled]) => sampled === key)?.[2] ?? '';

test.each(samples)('what phones stored in %s is read whole: %s', (_, key, text) => {
  const texts = new Map([[key as string, text]]);
  const read = memoryStorage(texts)(key).read();
  if (typeof read === 'object' && read) expect(read).toMatchObject(JSON.parse(text));
  else expect(String(read)).toBe(text);
  expect([...texts.keys()], 'nothing had to be set aside').toEqual([key]);
});

test('there is a real text of everything that is stored', () => {
  const missing = keys.filter((key) => !samples.some(([, sampled]) => sampled === key));
  expect(missing, 'add a text as phones store it to a folder beside this test').toEqual([]);
});

test.each(samples.filter(([, key]) => /contrib.(consent|invite)$/.test(key)))(
  'a day that no calendar has isn’t read from %s %s: no screen could show it',
  (_, key, text) => {
    const texts = new Map([[key as string, text.replace(/\d{13}/, '9e15')]]);
    expect(memoryStorage(texts)(key).read()).toBeNull();
  },
);

// Each number and each day of the real texts becomes one that a damaged text may hold.
test.each([
  ['-1', '"0001-01-01"'],
  ['1.5', '"2026-02-31"'],
  ['1e7', '"9999-12-31"'],
])('the home is there at once wherever %s or %s is stored', (number, day) => {
  const every = 19;
  for (let from = 0; from < every; from += 1) {
    const read = <Key extends StoredKey>(key: Key) => {
      let at = from;
      const text = textOf(key).replace(/"\d{4}-\d\d-\d\d"|(?<=[:,[]\s*)-?\d+(\.\d+)?/g, (usual) => {
        at += 1;
        if (at % every) return usual;
        return usual.startsWith('"') ? day : number;
      });
      return memoryStorage(new Map([[key as string, text]]))(key).read();
    };
    const began = performance.now();
    const settings = { ...read(SETTINGS_KEY), setupComplete: true };
    const [person, device] = [read(PERSON_KEY), read(PERSON_DEVICE_KEY)];
    const context = prayersAt(IFTAR, settings);
    stageView(context, settings, i18n, { person, device, notificationsOn: true, worlds: STAGE_KINDS });
    dayPages(IFTAR, settings, i18n);
    comingCards(IFTAR, settings, i18n);
    planCardView(IFTAR, settings, i18n);
    const today = planDayOf(IFTAR);
    const hifz = migrateLessons({ ...read(HIFZ_KEY), migrated: false }, settings.hifz.learnedUpTo, today);
    hifzDay(hifz, today, { unit: 'ayah', size: 5 });
    hifzJuzCells(hifz.lessons, i18n);
    expect(performance.now() - began).toBeLessThan(10_000);
  }
});

const lesson = { surah: 114, from: 1, to: 6, day: 20_700, mark: 'clean' };
const fasts = { keptForLater: ['2026-02-20'], daysOffSince: null, madeUp: [] };

/** Texts that a newer version may have stored, and what this one reads from them. */
test.each<[string, StoredKey, object, object]>([
  [
    'a lesson with an unknown mark',
    HIFZ_KEY,
    { lessons: [lesson, { ...lesson, mark: 'new' }] },
    { lessons: [lesson] },
  ],
  ['lessons in another form', HIFZ_KEY, { lessons: { 20700: lesson } }, { lessons: [] }],
  ['a day of revision with an unknown mark', HIFZ_KEY, { rev: { 20700: { recent: 'new' } } }, { rev: {} }],
  [
    'a recitation with another form of date',
    HIFZ_KEY,
    { sessions: [{ id: 'a', report: { range: lesson, ayahs: [], at: '1448-07-24 AH' } }] },
    { sessions: [] },
  ],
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
  const texts = new Map([[key, text]]);
  expect(memoryStorage(texts)(key).read()).toMatchObject(read);
  expect(texts.get(unreadableKey(key))).toBe(text);
});
