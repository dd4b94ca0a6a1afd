import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { iqamahEndsLine, iqamahWarner } from './iqamah-warnings';
import { at, inLondon } from './sample';

const i18n = createI18n();
const settings = inLondon({ method: 'mwl', school: 'shafii' });
const now = new Date('2026-03-03T10:00:00Z');
const jumuah = { khutbah: 780, prayer: null, label: '' };

test.each([
  ['fajr', 4 * 60, '4:00 AM is before Fajr begins today: it is not used for Fajr.', ''],
  ['fajr', 6 * 60, '', 'From Mar 22 it falls outside Fajr’s time and is not used.'],
  ['fajr', 7 * 60, '7:00 AM is after sunrise today: it is not used for Fajr.', ''],
  ['dhuhr', 13.5 * 60, '', ''],
  ['isha', 20 * 60, '', 'From Mar 29 it falls outside Isha’s time and is not used.'],
] as const)('%s at minute %i', (prayer, minutes, today, later) => {
  expect(iqamahWarner(settings, now, i18n)(prayer, at(minutes))).toBe(today);
  expect(iqamahEndsLine(settings, now, i18n, prayer, minutes)).toBe(later);
});

test('dhuhr is looked at on other days than Fridays, when jumuah takes its place', () => {
  const friday = { ...settings.friday, sessions: [jumuah] };
  const late = iqamahEndsLine(
    { ...settings, friday },
    new Date('2026-07-03T10:00:00Z'),
    i18n,
    'dhuhr',
    15 * 60,
  );
  expect(late).toMatch(/^From (Sep|Oct|Nov)/);
});
