import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { SURAHS } from '@/core/quran/surahs';
import { movePhoneTo } from '@/core/test-setup';
import { minutesLabel } from './date-forms';
import { en } from './en';
import { createI18n } from './i18n';

const i18n = createI18n('en-US', undefined, { hour12: true });
const MINUTE = 60_000;
const MB = 2 ** 20;

describe('texts', () => {
  test('placeholders are filled once, and stay when nothing fills them', () => {
    expect(i18n.t('hijri.dayMonth', { day: '{month}', month: 'Rajab' })).toBe('{month} Rajab');
    expect(i18n.t('duration.minutes', {})).toBe('{m} min');
    expect(i18n.t('duration.minutes')).toBe('{m} min');
  });

  test('have the printed apostrophe', () => {
    const names = SURAHS.map(({ name }) => name);
    expect([...Object.values(en), ...names].filter((text) => text.includes("'"))).toEqual([]);
  });

  test('a text comes apart at its values', () => {
    expect(i18n.parts('card.beginsIn', { prayer: 'Fajr' })).toEqual([
      { text: 'Fajr', value: true },
      { text: ' begins in ', value: false },
      { text: '{duration}', value: true },
    ]);
    expect(i18n.parts('card.now', {})).toEqual([{ text: i18n.t('card.now'), value: false }]);
  });

  test('another language borrows from English what it lacks, and shows an unknown key', () => {
    const arabic = createI18n('ar', { 'prayer.fajr': 'الفجر', 'prayer.asr': '' });
    expect(arabic.dir).toBe('rtl');
    expect(['fajr', 'asr', 'isha'].map((name) => arabic.prayer(name as 'fajr'))).toEqual([
      'الفجر',
      '',
      'Isha',
    ]);
    expect(arabic.t('mode.unheardOf' as 'mode.eid')).toBe('mode.unheardOf');
    expect(arabic.ordinal(1)).toBe('');
  });

  test('a language has a text for each of its plural forms, or the one for "other"', () => {
    const polish = createI18n('pl', { 'count.day.few': '{n} dni', 'count.day.other': '{n} dnia' } as object);
    expect([2, 5].map((days) => polish.count('day', days))).toEqual(['2 dni', '5 dnia']);
  });
});

test.each([
  [
    'time without an hour, rounded up',
    i18n.duration,
    [-5, 0, 1, 59 * MINUTE],
    ['0 min', '0 min', '1 min', '59 min'],
  ],
  ['hours', i18n.duration, [59 * MINUTE + 1, 90 * MINUTE, 1500 * MINUTE], ['1h 00m', '1h 30m', '25h 00m']],
  ['kilobytes', i18n.bytes, [0, 512 * 1024, MB - 1], ['1 KB', '512 KB', '1024 KB']],
  ['megabytes', i18n.bytes, [MB, 1.5 * MB, 10_433_332, 250.4 * MB], ['1 MB', '1.5 MB', '10 MB', '250 MB']],
  ['gigabytes', i18n.bytes, [1000 * MB, 1536 * MB], ['1 GB', '1.5 GB']],
  [
    'counts',
    (n: number) => i18n.count('ayah', n),
    [0, 1, 1.5, 1234],
    ['0 ayahs', '1 ayah', '1.5 ayahs', '1234 ayahs'],
  ],
  [
    'ordinals',
    i18n.ordinal,
    [1, 2, 3, 4, 11, 12, 13, 21, 112, 122],
    'st nd rd th th th th st th nd'.split(' '),
  ],
])('%s', (_what, write, values, written) => {
  expect(values.map((value) => write(value))).toEqual(written);
});

test.each([
  ['2025-03-01T12:00', 0, '1 Ramadan 1446 AH', 'st'],
  ['2025-03-01T12:00', -1, '29 Sha’ban 1446 AH', 'th'],
  ['2024-07-07T00:05', 0, '1 Muharram 1446 AH', 'st'],
])('the Hijri date of %s, moved by %i', (at, adjustDays, written, suffix) => {
  expect(i18n.hijri(new Date(at), adjustDays)).toBe(written);
  const { day, month, year, ordinal } = i18n.hijriParts(new Date(at), adjustDays);
  expect([`${day} ${month} ${year} AH`, ordinal]).toEqual([written, suffix]);
});

test('a language that the phone does not know is written the English way', () => {
  const odd = createI18n('no_such_language');
  expect(odd.count('day', 1)).toBe('1 day');
  expect(odd.date(new Date(2024, 2, 15))).toBe('Friday, March 15');
  expect(odd.bytes(1.5 * MB)).toBe('1.5 MB');
});

describe('the clock', () => {
  beforeEach(() => movePhoneTo('America/Chicago'));
  afterEach(() => movePhoneTo('UTC'));

  const spaced = (text: string) => text.replace(/\s/g, ' ');
  const midnight = new Date('2024-03-15T05:05:00Z');

  test.each([
    [{ hour12: true }, '12', '12:05 AM', '12:05 AM'],
    [{ hour12: false }, '24', '00:05', '00:05'],
    [{ clock: '24', hour12: true }, '24', '00:05', '12:05 AM'],
    [{}, '12', '12:05 AM', '12:05 AM'],
  ] as const)('with %o', (options, clock, time, inOptions) => {
    const texts = createI18n('en-US', undefined, options);
    expect(texts.clock).toBe(clock);
    expect(spaced(texts.time(midnight))).toBe(time);
    expect(texts.clockTime(midnight)).toBe(time.replace(' AM', ''));
    expect(spaced(texts.dateWith(midnight, { hour: 'numeric', minute: '2-digit' }))).toBe(inOptions);
  });

  test('writes a minute of the day in the standard time of today, the only one that the phone’s engine knows', () => {
    movePhoneTo('Asia/Amman'); // an hour later than until 2022
    const offset = (at: Date) => String(at.getTimezoneOffset());
    expect(minutesLabel({ ...i18n, time: offset }, 13 * 60)).toBe(offset(new Date()));
  });

  test.each([true, false])('follows the phone into another zone (12 hours: %s)', (hour12) => {
    const texts = createI18n('en-US', undefined, { hour12 });
    const read = () =>
      [texts.time(midnight), texts.date(midnight), texts.dateWith(midnight, { day: 'numeric' })].map(spaced);
    expect(read()).toEqual([hour12 ? '12:05 AM' : '00:05', 'Friday, March 15', '15']);
    movePhoneTo('Pacific/Honolulu');
    expect(read()).toEqual([hour12 ? '7:05 PM' : '19:05', 'Thursday, March 14', '14']);
  });
});
