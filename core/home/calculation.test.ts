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
  // So near to the pole one method finds no day within half a year that has all its times.
  const location = { label: 'Ice camp', lat: 89.7, lng: 0, zone: 'UTC' };
  const { rows } = calcCompare(new Date('2027-09-09T12:00:00Z'), settings({ location }), i18n).method;
  const failed = rows.filter(({ error }) => error === 'Can’t be calculated here');
  expect(failed.map(({ id, times }) => [id, times])).toEqual([['ummalqura', '']]);
  expect(rows.filter(({ times }) => /^Fajr \d.* · Isha \d/.test(times))).toHaveLength(rows.length - 1);
});

test('an unnamed place and a method that is no longer offered are still told', () => {
  const location = { ...defaultSettings().location, label: '' };
  expect(methodLine(settings({ location, method: 'tehran', school: 'maliki' }), i18n, 'An-Noor')).toEqual({
    method: 'Shia (Tehran) · Standard',
    detail: 'Times for Custom location · iqamah from An-Noor',
  });
});
