import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { computePrayerContext } from '@/core/prayer/context';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { ambientStatusView, fajrValidCardView, lastThirdCardView, prayerCardView } from './prayer-card';

movePhoneTo('Europe/London');
const i18n = createI18n('en-GB', undefined, { clock: '24' });
const blank = defaultSettings();
const settings: Settings = {
  ...blank,
  location: { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' },
  school: 'shafii',
  friday: fridayOf({
    masjid: 'An-Noor',
    sessions: [
      { khutbah: 780, prayer: 795 },
      { khutbah: null, prayer: 870 },
    ],
  }),
  masjid: masjidOf({ iqamah: { isha: { mode: 'after', minutes: 15 } } }),
  adhan: { ...blank.adhan, delayMinutes: { ...blank.adhan.delayMinutes, asr: 10 } },
};
const contextAt = (clock: string) => computePrayerContext(new Date(`${clock}:00Z`), toCalcSettings(settings));

// Fajr is at 05:59 and its shown time ends before sunrise, at 07:59; the last third of the night begins at 01:26.
test.each([
  ['2026-01-16T07:55', 'Sunrise 07:59', 'Next: Dhuhr at 12:11', ''],
  [
    '2026-01-16T11:50',
    'JUMU’AH Dhuhr 12:11',
    'Dhuhr begins in 21 min',
    '1st Jumu’ah · Khutbah 13:00 · Jumu’ah 13:15',
  ],
  ['2026-01-16T13:20', 'NOW Dhuhr 12:11', 'Asr begins in 44 min', '2nd Jumu’ah · Jumu’ah 14:30'],
  ['2026-01-16T14:08', 'NOW Asr 14:04', 'Maghrib begins in 2h 14m', 'Adhan at 14:14'],
  [
    '2026-01-16T18:20',
    'NOW Isha 18:16',
    'Fajr begins in 11h 38m',
    'Iqamah 18:31 · in 11 min · Qiyam (preferred) · 01:26',
  ],
  ['2026-02-20T17:00', 'IFTAR Maghrib 17:25', 'Maghrib begins in 25 min', ''],
])('at %s the card says %s', (clock, ...words) => {
  const { label, name, time, line, extra } = prayerCardView(contextAt(clock), settings, i18n);
  const first = [label, name, time].filter(Boolean).join(' ');
  expect([first, textOf(line), extra]).toEqual(words);
});

test('around iftar in Ramadan the card has the words before eating', () => {
  const iftar = (clock: string) => prayerCardView(contextAt(clock), settings, i18n).iftar?.line;
  const line = 'Bismillah · A time for your own dua';
  const clocks = [
    '2026-02-20T17:19',
    '2026-02-20T17:21',
    '2026-02-20T17:39',
    '2026-02-20T17:41',
    '2026-01-16T16:22',
  ];
  expect(clocks.map(iftar)).toEqual([undefined, line, line, undefined, undefined]);
});

test('the night’s last third, fajr before sunrise and the moment in one line', () => {
  const night = contextAt('2026-01-17T04:00');
  expect(lastThirdCardView(night, i18n)).toMatchObject({
    time: '01:26',
    extra: 'Preferred time is now · NOW · Isha',
  });
  expect(prayerCardView(night, settings, i18n).extra).toMatch(/^Last third of the night/);
  const morning = contextAt('2026-01-16T07:55');
  expect(textOf(fajrValidCardView(morning, settings, i18n).line)).toBe('Fajr lasts until sunrise, 07:59');
  expect(ambientStatusView(morning, i18n)).toBe('Next: Dhuhr · 12:11');
  expect(ambientStatusView(night, i18n)).toBe('Current: Isha · Fajr 05:58');
});

const textOf = (line: { text: string }[]) => line.map(({ text }) => text).join('');
