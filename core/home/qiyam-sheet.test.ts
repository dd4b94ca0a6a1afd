import { expect, test } from 'vitest';
import { computeNight } from '@/core/prayer/context';
import { createI18n } from '@/core/text/i18n';
import { qiyamSheet } from './qiyam-sheet';

test('the night sheet counts from maghrib to fajr and names its sources', () => {
  const night = computeNight(new Date(2026, 0, 14, 19, 0), new Date(2026, 0, 15, 5, 5));
  const i18n = createI18n('en-GB', undefined, { clock: '24' });
  const view = qiyamSheet(night, night.start, i18n);
  expect(view.rows.map(({ value }) => value)).toEqual([
    'Maghrib 19:00 → Fajr 05:05',
    '10h 05m',
    '00:02',
    '01:43',
  ]);
  expect(view.referencesLine).toBe('References: Qur’an 17:79 · Qur’an 73:2–6 · Bukhari 1145 · Muslim 1163');

  const labelOn = (day: number, hour: number) =>
    qiyamSheet(night, new Date(2026, 0, day, hour), i18n).rows[0].label;
  expect([labelOn(14, 4), labelOn(14, 6), labelOn(15, 4)]).toEqual(['Wed 14 Jan', 'Tonight', 'Tonight']);
});
