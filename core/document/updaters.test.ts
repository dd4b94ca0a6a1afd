import { expect, test } from 'vitest';
import { perPrayer } from '@/core/prayer/terms';
import { createI18n } from '@/core/text/i18n';
import { defaultSettings, type QuranSettings, type Settings, withQuran } from './document';
import type { OwnPlan, PacedPlan, Reading } from './reading';
import { fullSettings } from './sample';
import {
  activeReading,
  adhanSoundOf,
  needsScriptQuestion,
  planTimesAt,
  toCalcSettings,
  withActiveReading,
  withActiveReadingMoved,
  withAdhanSound,
  withFirstReading,
  withNote,
  withReadings,
  withScriptAnswer,
  withScriptLater,
  withScriptShown,
  withTranslation,
} from './updaters';

const usual = defaultSettings();
const withFields = (quran: Partial<QuranSettings>) => withQuran(usual, quran);
const NOON = new Date(2026, 1, 18, 12);

test('prayer times are known once there is a place that has them', () => {
  expect(toCalcSettings(usual).location).toBe(usual.location);
  expect(planTimesAt(usual, NOON)).toBeNull();
  expect(planTimesAt({ ...usual, setupComplete: true }, NOON)?.date).toBe('2026-02-18');
  const nowhere = { ...usual, setupComplete: true, location: { label: '', lat: 91, lng: 0 } };
  expect(planTimesAt(nowhere, NOON)).toBeNull();
});

test('the sound of an adhan and whether it is silent go together', () => {
  const quiet = withAdhanSound(usual, 'all', 'vibrate').adhan;
  expect([quiet.sound, quiet.silent]).toEqual([perPrayer(() => 'vibrate'), perPrayer(() => true)]);
  const isha = withAdhanSound({ ...usual, adhan: quiet }, 'isha', 'adhan').adhan;
  expect([isha.sound.isha, isha.silent.isha, isha.silent.asr]).toEqual(['adhan', false, true]);

  expect(adhanSoundOf({}, 'fajr')).toBe('adhan');
  expect(adhanSoundOf({ adhan: { sound: { fajr: 'silent' } } }, 'fajr')).toBe('adhan');
  expect(adhanSoundOf({ adhan: { sound: { fajr: 'adhan' }, silent: { fajr: true } } }, 'fajr')).toBe(
    'vibrate',
  );
  expect(adhanSoundOf({ adhan: { sound: { fajr: 'silent' }, silent: { fajr: true } } }, 'fajr')).toBe(
    'silent',
  );
});

const reading = (id: string, surah: number): Reading => ({ id, name: id, color: 'gold', surah, ayah: 1 });

test('the resume place goes with the active reading', () => {
  const six = withReadings(withFields({ reading: 'c' }), ['a', 'b', 'c', 'd', 'e', 'f'].map(reading));
  expect(six.quran.readings).toHaveLength(4);
  expect([activeReading(six)?.id, six.quran.resume]).toEqual(['c', { surah: 2, ayah: 1 }]);

  const next = withActiveReading(six, 'd');
  expect([next.quran.reading, next.quran.resume]).toEqual(['d', { surah: 3, ayah: 1 }]);
  expect(withActiveReading(six, 'e')).toBe(six);

  const none = withReadings(six, []);
  expect([none.quran.reading, none.quran.resume]).toEqual([null, { surah: 2, ayah: 1 }]);
});

test('the first reading comes into being with the first resume place', () => {
  const i18n = createI18n();
  const begun = withFirstReading(withActiveReadingMoved(usual, 2, 255, NOON), i18n);
  expect(begun.quran).toMatchObject({
    readings: [{ id: 'r1', name: 'My reading', color: 'gold', surah: 2, ayah: 255 }],
    reading: 'r1',
    resume: { surah: 2, ayah: 255 },
  });
  expect(withFirstReading(begun, i18n)).toBe(begun);
  expect(withFirstReading(usual, i18n)).toBe(usual);
});

test('reading on moves the plans of the active reading and no others', () => {
  const common = { startDay: 0, startIdx: 0, pos: 7, remind: false };
  const paced: PacedPlan = {
    ...common,
    kind: 'paced',
    reading: 'r1',
    goal: 'year',
    days: 365,
    after: ['fajr'],
    today: null,
    hist: [],
  };
  const own: OwnPlan = { ...common, kind: 'own', reading: 'r2', when: 'any', log: [] };
  const start = withFields({ plans: [paced, own] });

  // Without readings the plans of the first one move.
  const read = withActiveReadingMoved(start, 2, 6, NOON);
  expect(read.quran).toMatchObject({ resume: { surah: 2, ayah: 6 }, plans: [{ pos: 12 }, own] });
  expect(read.quran.plans[1]).toBe(own);
  expect(withActiveReadingMoved(read, 2, 6, NOON)).toBe(read);

  const second = withQuran(start, { readings: [reading('r1', 1), reading('r2', 2)], reading: 'r2' });
  const logged = withActiveReadingMoved(second, 2, 6, NOON).quran;
  expect(logged.plans).toMatchObject([paced, { pos: 12, log: [{ at: 'day', from: 7, to: 11 }] }]);
  expect(logged.readings.map(({ ayah }) => ayah)).toEqual([1, 6]);

  // The place was reached before the plan was made.
  const late = withQuran(read, { plans: [paced] });
  const moved = withActiveReadingMoved(late, 2, 6, NOON);
  expect(moved.quran).toEqual({ ...late.quran, plans: [{ ...paced, pos: 12 }] });
});

test('a note is trimmed, kept in its place and removed when empty', () => {
  const notesAfter = (settings: Settings, ayah: number, text: string) =>
    withNote(settings, 2, ayah, text).quran.notes;
  const two = withFields({ notes: { '2:1': 'first', '2:2': 'second' } });
  expect(Object.entries(notesAfter(two, 1, ` ${'a'.repeat(1200)} `))[0]).toEqual(['2:1', 'a'.repeat(1000)]);
  expect(Object.keys(notesAfter(two, 3, 'third'))).toEqual(['2:1', '2:2', '2:3']);
  expect(notesAfter(two, 1, ' \n')).toEqual({ '2:2': 'second' });
});

test('a note for which there is no room is refused, and none is lost', () => {
  const full = fullSettings();
  expect(Object.keys(full.quran.notes)).toHaveLength(500);
  expect(withNote(full, 114, 1, 'one more')).toBe(full);
  expect(withNote(full, 2, 1, 'changed').quran.notes['2:1']).toBe('changed');
});

test('the script question is for new readers, until it is answered or put off', () => {
  const shown = withScriptShown(usual);
  expect(needsScriptQuestion(usual)).toBe(true);
  expect(needsScriptQuestion(withFields({ resume: { surah: 1, ayah: 1 } }))).toBe(false);
  expect(needsScriptQuestion(withQuran(shown, { resume: { surah: 1, ayah: 1 } }))).toBe(true);
  expect(withScriptShown(shown)).toBe(shown);
  expect(needsScriptQuestion(withScriptLater(shown))).toBe(false);
  expect(withScriptShown(withScriptLater(shown)).quran.scriptQuestion).toBe('later');
  const answered = withScriptAnswer(shown, 'en');
  expect([answered.quran.script, needsScriptQuestion(answered)]).toEqual(['ar-madinah', false]);
});

test('only a listed translation can be chosen, and the last one is remembered', () => {
  const off = withTranslation(usual, 'off');
  expect(off.quran).toMatchObject({ translation: 'off', lastTranslation: 'en' });
  expect(withTranslation(off, 'off')).toBe(off);
  expect(withTranslation(off, 'ur').quran).toMatchObject({ translation: 'ur', lastTranslation: 'ur' });
  expect(withTranslation(usual, 'fr')).toBe(usual);
});
