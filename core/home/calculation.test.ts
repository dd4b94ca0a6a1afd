import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { asrChoiceOf, schoolForChoice } from '@/core/prayer/asr';
import { createI18n } from '@/core/text/i18n';
import { calcCompare, methodLine } from './calculation';

const now = new Date('2026-06-21T12:00:00Z');
const i18n = createI18n();
const settings = (more: Partial<Settings>): Settings => ({ ...defaultSettings(), ...more });
const asr = (more: Partial<Settings>) => calcCompare(now, settings(more), i18n).school.rows;

test('a school that prays asr early stays until Hanafi is chosen', () => {
  expect(schoolForChoice('maliki', 'standard')).toBe('maliki');
  expect(schoolForChoice('maliki', 'hanafi')).toBe('hanafi');
  expect(schoolForChoice('hanafi', 'standard')).toBe('shafii');
  expect(asrChoiceOf('maliki')).toBe('standard');
});

test('each Asr row shows the time that it would bring, whatever is chosen now', () => {
  const [standard, hanafi] = asr({ school: 'hanafi' });
  expect([standard.selected, hanafi.selected]).toEqual([false, true]);
  expect(standard.asr).not.toBe(hanafi.asr);
  expect(asr({ school: 'maliki' }).map((row) => row.asr)).toEqual([standard.asr, hanafi.asr]);
});

test('a method that gives no times here says so, and the others keep theirs', () => {
  // On the equator dusk is so short that this correction moves the earliest isha before maghrib.
  const location = { label: 'Quito', lat: -0.18, lng: -78.47, zone: 'America/Guayaquil' };
  const adjustments = { fajr: 0, dhuhr: 0, asr: 0, maghrib: 0, isha: -65 };
  const { rows } = calcCompare(now, settings({ location, adjustments }), i18n).method;
  const failed = rows.filter(({ error }) => error === 'Can’t be calculated here');
  expect(failed.map(({ id, times }) => [id, times])).toEqual([['isna', '']]);
  expect(rows.filter(({ times }) => /^Fajr \d.* · Isha \d/.test(times))).toHaveLength(4);
});

test('an unnamed place and a method that is no longer offered are still told', () => {
  const location = { ...defaultSettings().location, label: '' };
  expect(methodLine(settings({ location, method: 'tehran', school: 'maliki' }), i18n)).toEqual({
    method: 'Shia (Tehran) · Standard',
    detail: 'Times for Custom location',
  });
});
