import { expect, test } from 'vitest';
import { hijriMonth } from '@/core/prayer/hijri';
import { createI18n } from '@/core/text/i18n';
import {
  calendarMoonOn,
  calendarMoonTonight,
  moonDarkPath,
  moonGlideAt,
  moonGlideStep,
  moonLit,
} from './moon';

test('the Moon is dark on the left while it waxes, and on the right while it wanes', () => {
  expect(moonDarkPath(0)).toBe('M0 -100A100 100 0 0 0 0 100A100.00 100 0 0 0 0 -100Z');
  expect(moonDarkPath(90)).toBe('M0 -100A100 100 0 0 0 0 100A0.00 100 0 0 0 0 -100Z');
  expect(moonDarkPath(135)).toBe('M0 -100A100 100 0 0 0 0 100A70.71 100 0 0 1 0 -100Z');
  expect(moonDarkPath(225)).toBe('M0 -100A100 100 0 0 1 0 100A70.71 100 0 0 0 0 -100Z');
  expect(moonDarkPath(-30, 10)).toBe('M0 -10A10 10 0 0 1 0 10A8.66 10 0 0 1 0 -10Z');
  expect([0, 90, 180].map(moonLit)).toEqual([0, expect.closeTo(0.5), 1]);
});

test('the Moon of a day is that of its evening, upside down in the south', () => {
  const moon = calendarMoonOn('2026-03-06', -33.9, createI18n());
  expect(moon).toMatchObject({ label: 'Moon on Fri, Mar 6', turned: true, waxing: false });
  expect(moon.elongation).toBe(calendarMoonTonight(new Date('2026-03-06T21:00'), 1).elongation);
});

test('the Moon is new as each month of the calendar begins, and full in its middle', () => {
  for (let offset = 0; offset < 24; offset++) {
    const { days } = hijriMonth(new Date('2026-01-20T12:00'), offset);
    const litOn = (day: number) => calendarMoonTonight(days[day - 1].date, 21).lit;
    expect(litOn(1)).toBeLessThan(0.05);
    expect(litOn(14)).toBeGreaterThan(0.93);
  }
});

test('the Moon glides the shorter way', () => {
  expect([moonGlideStep(350, 10), moonGlideStep(0, 180)]).toEqual([20, -180]);
  expect(moonGlideAt(350, 10, 0.5)).toBeCloseTo(7.5);
  expect([moonGlideAt(350, 10, 1), moonGlideAt(20, 390, 2), moonGlideAt(20, 90, -1)]).toEqual([10, 30, 20]);
});
