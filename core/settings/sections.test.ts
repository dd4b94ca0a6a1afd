import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { createFriday } from '@/core/document/masjid-times';
import { migrateSettings } from '@/core/document/migrate';
import { fullSettings } from '@/core/document/sample';
import { withAdhanSound } from '@/core/document/updaters';
import { FARD } from '@/core/prayer/terms';
import { en } from '@/core/text/en';
import { createI18n } from '@/core/text/i18n';
import { type RowsContext, rowHelp, rowValueText, type SettingsRow } from './rows';
import { findRow } from './screens';
import { buildSections } from './sections';

const nothing = () => undefined;
const actions = {
  openMasjid: nothing,
  openReadingPlan: nothing,
  openAdhanSound: nothing,
  testAdhan: nothing,
  testFajrAdhan: nothing,
};
const context: RowsContext = {
  i18n: createI18n(),
  device: 'phone',
  now: () => new Date('2026-03-03T12:00:00Z'),
  collections: [
    { id: 'all', count: 88 },
    { id: 'hope', count: 7 },
  ],
};
const tv: RowsContext = { ...context, device: 'tv', idleShows: 'art' };
const phoneSections = buildSections(context, actions);

function rowOf(id: string, sections = phoneSections): SettingsRow {
  const row = findRow(sections, id);
  if (!row) throw new Error(`no row ${id}`);
  return row;
}

/** Every value that a row offers, or the ends of its range. */
function choices(row: SettingsRow): [value: unknown, set: (settings: Settings) => Settings][] {
  const each = <Value>(values: readonly Value[], set: (settings: Settings, value: Value) => Settings) =>
    values.map((value): [Value, (settings: Settings) => Settings] => [value, (now) => set(now, value)]);
  switch (row.kind) {
    case 'switch':
      return each([true, false, true], row.set);
    case 'options':
      return each(
        row.options.map(({ value }) => value),
        row.set,
      );
    case 'number':
      return each([row.min, row.min + row.step, row.max], row.set);
    case 'time':
      return each([0, 1439, null, 780], row.set);
    case 'text':
      return each(['Noor', ''], row.set);
    default:
      return [];
  }
}

test.each([
  ['phone', context],
  ['TV', tv],
])('everything that a %s offers is stored, read back and worded', (_, device) => {
  const rows = buildSections(device, actions).flatMap((section) => section.rows);
  expect(new Set(rows.map(({ id }) => id)).size).toBe(rows.length);
  for (const row of rows) {
    // With a Friday session, since a label alone isn't kept.
    const start = {
      ...defaultSettings(),
      friday: createFriday('', [{ khutbah: 770, prayer: null, label: '' }]),
    };
    for (const [value, set] of choices(row)) {
      const chosen = set(row.id.endsWith('-3') ? withTwoSessions(start) : start);
      const stored = migrateSettings(JSON.parse(JSON.stringify(chosen)));
      expect(stored, row.id).toEqual(chosen);
      // The new time may have moved the session to another place.
      if (!/^(khutbah|jumuah)/.test(row.id)) {
        expect('get' in row && row.get(stored), row.id).toBe(value);
        expect(set(chosen), `${row.id} once more`).toBe(chosen);
      }
      const words = [row.label, rowHelp(row, stored) ?? '', rowValueText(device, row, stored)];
      expect(words.filter((text) => text in en || /\{\w+\}|undefined|NaN/.test(text))).toEqual([]);
    }
  }
});

const withTwoSessions = (settings: Settings): Settings => ({
  ...settings,
  friday: createFriday('', [
    { khutbah: 770, prayer: null, label: '' },
    { khutbah: 775, prayer: null, label: '' },
  ]),
});

test('a value that is no longer offered shows as it stands, and one never offered is not taken', () => {
  const settings: Settings = { ...defaultSettings(), method: 'tehran' };
  const method = rowOf('method');
  expect(rowValueText(context, method, settings)).toBe('tehran');
  expect(method.kind === 'options' && method.set(settings, 'moon')).toBe(settings);
});

test('coordinates make the place a custom one, without the zone of the old', () => {
  const lat = rowOf('lat', buildSections(tv, actions));
  const moved = lat.kind === 'number' ? lat.set(fullSettings(0), 21.4225) : fullSettings(0);
  expect(moved.location).toEqual({ label: 'Custom location', lat: 21.4225, lng: 2.44 });
  expect(rowValueText(context, lat, moved)).toBe('21.42°');
});

test('Arabic and translation of the ayah are never both off', () => {
  const arabic = rowOf('quranArabic');
  const translation = rowOf('quranTranslation');
  if (arabic.kind !== 'switch' || translation.kind !== 'switch') throw new Error('no switches');
  const without = translation.set(arabic.set(defaultSettings(), false), false);
  expect(without.quran).toMatchObject({ showArabic: true, showTranslation: false });
});

test('Friday sessions keep the order of their times, with their labels', () => {
  const set = (settings: Settings, id: string, value: number | string | null) => {
    const row = rowOf(id);
    if (row.kind === 'time') return row.set(settings, value as number | null);
    return row.kind === 'text' ? row.set(settings, String(value)) : settings;
  };
  const shown = (settings: Settings) =>
    (phoneSections.find(({ id }) => id === 'masjid')?.rows ?? [])
      .filter(({ id, shown = () => true }) => /khutbah|jumuah/.test(id) && shown(settings))
      .map(({ id }) => id);
  const none = defaultSettings();
  expect(shown(none)).toEqual(['khutbah', 'jumuahPrayer']);
  expect(set(none, 'jumuahLabel', 'English').friday.sessions).toEqual([]);

  const one = set(set(none, 'khutbah', 780), 'jumuahLabel', 'English');
  expect(shown(one)).toEqual(['khutbah', 'jumuahPrayer', 'jumuahLabel', 'khutbah-2', 'jumuahPrayer-2']);
  const two = set(one, 'jumuahPrayer-2', 760);
  expect(two.friday.sessions.map(({ label }) => label)).toEqual(['', 'English']);
  expect(two.friday).toMatchObject({ khutbah: null, prayer: 760 });
  // The khutbah never comes after its prayer.
  expect(set(two, 'khutbah', 790).friday.sessions[1]).toMatchObject({ khutbah: 790, prayer: 790 });
  expect(set(two, 'jumuahPrayer', null).friday.sessions).toEqual([
    { khutbah: 780, prayer: null, label: 'English' },
  ]);
});

test('what a row says', () => {
  const settings = withAdhanSound(withAdhanSound(defaultSettings(), 'asr', 'vibrate'), 'fajr', 'silent');
  const adhan = {
    ...settings.adhan,
    enabled: { ...settings.adhan.enabled, fajr: false },
    delayMinutes: { ...settings.adhan.delayMinutes, asr: 10 },
  };
  const changed: Settings = {
    ...settings,
    adhan,
    hijriAdjustDays: -2,
    adjustments: { ...settings.adjustments, dhuhr: 5, isha: -5 },
    ramadan: { ...settings.ramadan, taraweeh: 0 },
    masjid: {
      ...settings.masjid,
      iqamah: {
        ...settings.masjid.iqamah,
        asr: { mode: 'after', minutes: 10 },
        isha: { mode: 'at', minutes: 1290 },
      },
    },
  };
  const say = (...ids: string[]) => ids.map((id) => rowValueText(context, rowOf(id), changed));
  expect(say(...FARD.map((prayer) => `adhan-${prayer}`))).toEqual([
    'Off',
    'At prayer time',
    '10 min after · Vibrate',
    'At prayer time',
    'At prayer time',
  ]);
  expect(say('adj-dhuhr', 'adj-isha', 'adj-asr')).toEqual(['+5 min', '−5 min', 'None']);
  expect(say('iqamah-asr', 'iqamah-isha', 'iqamah-fajr', 'eidPrayer')).toEqual([
    '10 min after it begins',
    'At 9:30 PM',
    'Off',
    'Not set',
  ]);
  expect(say('taraweeh', 'readingPlan')).toEqual(['12:00 AM', 'Make a plan']);
  expect(say('hijriAdjust')).toEqual(['−2 days']);
  expect(say('quranPause', 'quranSpeed')).toEqual(['Off', '1×']);
  expect(rowHelp(rowOf('style'), changed)).toMatch(/^Heard only on a TV .* This phone has one voice/);
});
