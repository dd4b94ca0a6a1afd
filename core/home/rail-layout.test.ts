import { expect, test } from 'vitest';
import { FARD } from '@/core/prayer/terms';
import { createI18n } from '@/core/text/i18n';
import { columnCentre, onSixColumns, railGuess, railSummary } from './rail-layout';
import type { RailView } from './rail-view';

test.each([
  [0, 0],
  [0.05, 0.1],
  [0.1, 0.2], // sunrise
  [0.2, 1 / 3],
  [0.25, 0.4],
  [0.5, 0.6],
  [0.75, 0.8],
  [1, 1],
  [1.2, 1],
])('%f of the day, with sunrise at 0.1, lies at %f of the six columns', (progress, at) => {
  expect(onSixColumns(progress, 0.1)).toBeCloseTo(at, 10);
});

test('a sunrise on fajr or on dhuhr still leaves each its column', () => {
  expect(onSixColumns(0.25, 0)).toBe(0.4);
  expect(onSixColumns(0, 0.25)).toBe(0);
  expect(onSixColumns(0.25, 0.25)).toBe(0.4);
});

test('the track goes from the first column to the last', () => {
  expect([0, 0.2, 1].map((at) => Math.round(columnCentre(at) * 100) / 100)).toEqual([8.33, 25, 91.67]);
});

test('the guessed height follows the text size to its cap', () => {
  expect(railGuess(0.8, { iqamahs: false, fast: false })).toBeCloseTo(60.32, 5);
  expect(railGuess(2, { iqamahs: true, fast: true })).toBeCloseTo(112.208, 5);
});

test('a screen reader is told the day in order, with the fast', () => {
  const i18n = createI18n();
  const view: RailView = {
    progress: 0,
    slots: FARD.map((prayer, at) => ({
      prayer,
      name: i18n.prayer(prayer),
      time: `${at}:00`,
      iqamah: prayer === 'asr' ? '2:20' : '',
      state: '',
      gem: '',
    })),
    iqamahs: true,
    sunrise: { at: 0.1, time: '0:50', past: false },
    fast: { from: 0, to: 0.75, lit: 0, start: 'Suhoor ends', end: 'Iftar' },
  };
  expect(railSummary(view, i18n)).toBe(
    'Fajr 0:00. Sunrise 0:50. Dhuhr 1:00. Asr 2:00, 2:20. Maghrib 3:00. Isha 4:00. The fast: Suhoor ends 0:00, Iftar 3:00',
  );
  expect(railSummary({ ...view, iqamahs: false, fast: null }, i18n)).toMatch(/Asr 2:00\. .* Isha 4:00$/);
});
