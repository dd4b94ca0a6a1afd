import { describe, expect, test } from 'vitest';
import { noMasjid } from '@/core/document/masjid';
import { createFriday, type JumuahSession } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { dayEvents } from '@/core/prayer/day';
import { createI18n } from '@/core/text/i18n';
import { distanceText, usesMiles } from './distance';
import { directoryLead, jumuahLeads, ownLead } from './row-lead';
import { at, directoryOf, inLondon, listed } from './sample';
import { clockParts, sessionsText } from './times-text';

const i18n = createI18n('en-GB', undefined, { clock: '24' });
const settings = inLondon();
const { maghrib } = dayEvents('2026-03-05', toCalcSettings(settings));

test.each([
  ['Thursday before maghrib', new Date(Number(maghrib) - 1), [], false],
  ['Thursday from maghrib on', maghrib, [], true],
  ['Friday until the last session ends', '2026-03-06T13:30:59Z', [780, 810], true],
  ['Friday after it', '2026-03-06T13:31:00Z', [780, 810], false],
  ['Friday before asr, when nobody knows the sessions', '2026-03-06T14:30:00Z', [], true],
  ['Friday after asr', '2026-03-06T16:00:00Z', [], false],
  ['Saturday', '2026-03-07T12:00:00Z', [780], false],
] as const)('jumuah leads on %s: %s', (_, now, ends, leads) => {
  expect(jumuahLeads(settings, new Date(now), ends)).toBe(leads);
});

describe('the first words on a masjid', () => {
  const friday = new Date('2026-03-06T10:00:00Z');
  const tuesday = new Date('2026-03-03T10:00:00Z');
  const sessions = [{ khutbah: 780, prayer: null, label: '' }];
  const masjid = { ...noMasjid(), iqamah: { ...noMasjid().iqamah, isha: at(1200) } };

  test.each([
    ['its Friday prayer', friday, 'Jumu’ah 13:00'],
    ['its next iqamah', tuesday, 'Isha iqamah 20:00'],
    ['that iqamah, once the khutbah is over', new Date('2026-03-06T13:31:00Z'), 'Isha iqamah 20:00'],
  ])('%s', (_, now, expected) => {
    expect(ownLead(settings, { masjid, friday: createFriday('Noor', sessions) }, now, i18n)).toBe(expected);
  });

  test('or that its times are not known', () => {
    const nothing = { masjid: noMasjid(), friday: createFriday('Noor', []) };
    expect(ownLead(settings, nothing, tuesday, i18n)).toBe('No iqamah times known');
    const entry = listed('noor', { jumuah: [840, 780] });
    expect(directoryLead(settings, entry, tuesday, i18n)).toBe('Times not read yet');
    expect(directoryLead(settings, entry, friday, i18n)).toBe('Jumu’ah 13:00 · 14:00');
  });
});

const session = (khutbah: number | null, prayer: number | null, label = ''): JumuahSession => ({
  khutbah,
  prayer,
  label,
});

test.each([
  [[], 'Jumu’ah time not known'],
  [[session(780, 810, 'Main')], 'Main · Khutbah 13:00 · Prayer 13:30'],
  [[session(750, null), session(810, 825)], '2 Jumu’ahs · Khutbah 12:30, 13:30'],
  [[session(750, null), session(null, 825)], 'Jumu’ah 12:30 · 13:45'],
])('Friday sessions %j read %s', (sessions, text) => expect(sessionsText(i18n, sessions)).toBe(text));

test.each([
  ['5:30 PM', '5:30', 'PM'],
  [' 5:30 p.m.', '5:30', 'PM'],
  ['17:30', '17:30', ''],
  ['5:30 م', '5:30 م', ''],
])('the time %j has the parts %j and %j', (text, clock, period) =>
  expect(clockParts(text)).toEqual({ clock, period }),
);

test.each([
  [2.25, false, '2.3 km'],
  [9.96, false, '10 km'],
  [10.4, false, '10 km'],
  [16.1, true, '10 mi'],
  [Number.POSITIVE_INFINITY, true, 'Location not known yet'],
])('%s km, in miles: %s, is told as %s', (km, miles, text) =>
  expect(distanceText(i18n, km, miles)).toBe(text),
);

test('distances are in miles for users near an American masjid', () => {
  const pack = directoryOf(listed('a', { country: 'US' }), listed('b', { lat: 52 }));
  expect(usesMiles(pack, { lat: 51.4, lng: 0 })).toBe(true);
  expect(usesMiles(pack, { lat: 53, lng: 0 })).toBe(false);
  expect(usesMiles(pack, { lat: 30, lng: 0 })).toBe(false);
  expect(usesMiles(null, { lat: 51.4, lng: 0 })).toBe(false);
});
