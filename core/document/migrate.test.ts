import { expect, test } from 'vitest';
import { isRecord, type UnknownRecord } from '@/core/json';
import { defaultSettings } from './document';
import { fillMissingFields, migrateSettings } from './migrate';
import { fullSettings } from './sample';

const usual = defaultSettings();
const usualPaths = Object.entries(leavesOf(usual)).flatMap(([path, value]) => (value === null ? [] : [path]));
const read = (fields: UnknownRecord) => migrateSettings({ schemaVersion: 3, ...fields });

test('a valid document stays as it is', () => {
  const full = fullSettings();
  expect(migrateSettings(JSON.parse(JSON.stringify(full)))).toStrictEqual(full);
  expect(migrateSettings({ ...full, schemaVersion: 4, unknown: 1 })).toStrictEqual(full);
});

test('anything at all becomes a valid document, in which nothing is left to mend', () => {
  const random = randomFrom(1447);
  const full = fullSettings(0.01);
  const kinds = kindsOf(usual);
  for (let round = 0; round < 3000; round++) {
    const stored = JSON.stringify(round % 4 === 0 ? anything(random, 5) : damaged(full, random));
    const settings = migrateSettings(JSON.parse(stored));
    expect(kindsOf(settings), stored).toBe(kinds);
    expect(JSON.stringify(migrateSettings(settings)), stored).toBe(JSON.stringify(settings));
  }
});

test('a field that fails costs only itself', () => {
  const full = migrateSettings(fullSettings(0.01));
  const dependents: Record<string, string[]> = {
    'location.lat': ['location', 'setupComplete'],
    'location.lng': ['location', 'setupComplete'],
    'quran.readings': ['quran.reading', 'quran.plans'],
    'fasting.askedYear': ['fasting.optIn'],
  };
  const before = leavesOf(full);
  // All but the version, without which the document counts as one of the first.
  for (const path of usualPaths.slice(1)) {
    const after = leavesOf(migrateSettings(withJunkAt(full, path.split('.'))));
    const lost = Object.keys(before).filter(
      (key) => JSON.stringify(before[key]) !== JSON.stringify(after[key]),
    );
    const expected = [path, ...(dependents[path] ?? [])];
    expect(lost.filter((key) => !expected.some((other) => key.startsWith(other)))).toEqual([]);
  }
});

test('the flat record of the first versions is taken over', () => {
  const legacy = {
    setupComplete: true,
    latitude: 51.5,
    longitude: -0.1,
    calcMethod: 4,
    school: 'shafi',
    adhanStyle: 'madinah',
  };
  const taken = {
    ...usual,
    setupComplete: true,
    schoolAsked: true,
    location: { label: '', lat: 51.5, lng: -0.1 },
    method: 'ummalqura',
    school: 'shafii',
    adhan: { ...usual.adhan, style: 'madinah' },
  };
  expect(migrateSettings(legacy)).toStrictEqual(taken);
  expect(migrateSettings({ ...legacy, calcMethod: '4', schemaVersion: '3' })).toStrictEqual(taken);
  expect(migrateSettings({ ...legacy, calcMethod: 6, school: 'shafii' })).toMatchObject({
    method: 'mwl',
    school: 'hanafi',
  });
});

test.each<[string, UnknownRecord, UnknownRecord]>([
  [
    'without a valid place the setup starts again, but the Asr question stays answered',
    { setupComplete: true, location: { label: 'London', lat: 91, lng: 0 } },
    { setupComplete: false, schoolAsked: true, location: usual.location },
  ],
  [
    'numbers are held against their range, then rounded',
    { adjustments: { fajr: 12.4, dhuhr: '5', asr: 31, sunrise: 3 }, hijriAdjustDays: 1.6 },
    { adjustments: { fajr: 12, dhuhr: 0, asr: 0, maghrib: 0, isha: 0 }, hijriAdjustDays: 2 },
  ],
  [
    'a sound agrees with whether its prayer is silent',
    {
      adhan: {
        silent: { dhuhr: true, asr: true, maghrib: true },
        sound: { fajr: 'vibrate', dhuhr: 'adhan', asr: 'silent', maghrib: 'loud' },
      },
    },
    {
      adhan: { sound: { fajr: 'adhan', dhuhr: 'vibrate', asr: 'silent', maghrib: 'vibrate', isha: 'adhan' } },
    },
  ],
  [
    'hints come from the patience of earlier builds',
    { hifz: { stallSeconds: 20 } },
    { hifz: { hint: 'firm', stallSeconds: 6 } },
  ],
  [
    'the reader takes its text size from the TV’s',
    { quran: { sizes: { arabic: 70 }, verseSize: 'xlarge' } },
    { quran: { sizes: { arabic: 44, translit: 15.5, translation: 18 } } },
  ],
  ['the ayah of the day had another name', { ambient: { quran: false } }, { ambient: { ayah: false } }],
  [
    'texts that the content list lacks are kept, those of another kind are not',
    { quran: { translation: 'fr-new', transliteration: 'en', script: 'off', reciter: 'delmir' } },
    {
      quran: {
        translation: 'fr-new',
        lastTranslation: 'fr-new',
        transliteration: 'en-translit',
        script: 'ar-madinah',
        reciter: 'delmir-kasvel',
      },
    },
  ],
  [
    'a translation that is off leaves one to come back',
    { quran: { translation: 'off', lastTranslation: 'off' } },
    { quran: { translation: 'off', lastTranslation: 'en' } },
  ],
  [
    'voices are kept for the ready playlists alone',
    { quran: { playlistVoices: { sleep: 'both', mine: 'both', night: 'loud' } } },
    { quran: { playlistVoices: { sleep: 'both' } } },
  ],
])('%s', (_, stored, settings) => {
  expect(read(stored)).toMatchObject(settings);
});

test('the resume place and the active reading are one place', () => {
  const readings = [reading('a', 2), reading('b', 3)];
  const quranOf = (quran: UnknownRecord) => read({ quran }).quran;

  expect(quranOf({ readings, reading: 'gone' })).toMatchObject({
    reading: 'a',
    resume: { surah: 2, ayah: 1 },
  });
  expect(quranOf({ readings, reading: 'b', resume: { surah: 36, ayah: 5 } })).toMatchObject({
    readings: [{ surah: 2 }, { surah: 36, ayah: 5 }],
  });
  // There is no such ayah: the reading stays where it is.
  expect(quranOf({ readings, reading: 'b', resume: { surah: 36, ayah: 500 } })).toMatchObject({
    resume: { surah: 3, ayah: 1 },
  });
  expect(quranOf({ resume: { surah: 36, ayah: 5 } })).toMatchObject({
    reading: null,
    resume: { surah: 36, ayah: 5 },
  });
});

test('plans belong to readings that exist; the only plan of earlier builds goes to the active one', () => {
  const plan = { goal: 'year', days: 365, startDay: 1, startIdx: 0, pos: 6236 };
  const readings = [reading('a', 2), reading('b', 3)];
  const owners = (quran: UnknownRecord) =>
    read({ quran }).quran.plans.map(({ kind, reading }) => `${kind} ${reading}`);

  expect(owners({ readings, reading: 'b', plan })).toEqual(['paced b']);
  expect(owners({ readings, plan: { ...plan, kind: 'own' } })).toEqual([]);
  expect(
    owners({
      plans: [
        { ...plan, reading: 'r1' },
        { ...plan, reading: 'x' },
      ],
      plan,
    }),
  ).toEqual(['paced r1']);
  expect(
    owners({ readings, plans: ['x', 'b', 'b'].map((reading) => ({ ...plan, reading, kind: 'own' })) }),
  ).toEqual(['own b']);
});

test('a document that lacks fields is completed, but for what stays with a device or a person', () => {
  const document: UnknownRecord = {
    schemaVersion: 3,
    quran: { resume: null, readings: 5 },
    display: { clock: '24' },
  };
  fillMissingFields(document);
  expect(document).toMatchObject({
    quran: { resume: null, readings: 5, translation: 'en' },
    display: { clock: '24', brightness: 100 },
    location: usual.location,
  });
  expect(document).not.toHaveProperty('companion');
  expect(document).not.toHaveProperty('quran.sizes');
  expect(document).not.toHaveProperty('display.textSize');

  const bare: UnknownRecord = { schemaVersion: 3 };
  fillMissingFields(bare);
  expect(bare.display).toEqual(usual.display);
});

const reading = (id: string, surah: number) => ({ id, name: id, color: 'gold', surah, ayah: 1 });

/** The values of a document by their dotted paths; lists, notes and the rules of a prayer count as one value. */
function leavesOf(fields: object, above = ''): UnknownRecord {
  return Object.fromEntries(
    Object.entries(fields).flatMap(([key, value]) => {
      const path = above + key;
      const isLeaf = !isRecord(value) || path === 'quran.notes' || path.split('.').length === 3;
      return isLeaf ? [[path, value]] : Object.entries(leavesOf(value, `${path}.`));
    }),
  );
}

/** What kind of value stands at each path at which a default document has one. */
function kindsOf(settings: object): string {
  const leaves = leavesOf(settings);
  return usualPaths.map((path) => `${path} ${typeof leaves[path]}`).join('\n');
}

function withJunkAt(fields: unknown, [key, ...below]: string[]): unknown {
  if (key === undefined) return { junk: true };
  return { ...(fields as UnknownRecord), [key]: withJunkAt((fields as UnknownRecord)[key], below) };
}

// Random and damaged documents, the same ones in every run.

type Random = (below: number) => number;

function randomFrom(seed: number): Random {
  let state = seed;
  return (below) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * below);
  };
}

const KEYS = [
  'schemaVersion',
  'quran',
  'adhan',
  'location',
  'masjid',
  'toString',
  'plans',
  'school',
  'sizes',
];
const VALUES = [
  null,
  true,
  0,
  -1,
  2.5,
  -0.4,
  3,
  1439.7,
  1e300,
  '',
  '3',
  'off',
  'ar',
  ' a ',
  '2026-02-30',
  '😀'.repeat(99),
];

function anything(random: Random, depth: number): unknown {
  const kind = depth === 0 ? 0 : random(4);
  if (kind === 0) return VALUES[random(VALUES.length)];
  const values = Array.from({ length: random(6) }, () => anything(random, depth - 1));
  return kind === 1 ? values : Object.fromEntries(values.map((value) => [KEYS[random(KEYS.length)], value]));
}

/** A copy in which some values are gone and others are something else. */
function damaged(value: unknown, random: Random): unknown {
  if (random(60) === 0) return anything(random, 2);
  if (Array.isArray(value)) return value.map((entry) => damaged(entry, random));
  if (!isRecord(value)) return value;
  const entries = Object.entries(value).filter(() => random(60) > 0);
  return Object.fromEntries(entries.map(([key, field]) => [key, damaged(field, random)]));
}
