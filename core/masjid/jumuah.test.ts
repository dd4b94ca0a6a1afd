import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { createFriday, type JumuahSession } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { computePrayerContext } from '@/core/prayer/context';
import { createI18n } from '@/core/text/i18n';
import { jumuahSessionName, jumuahSessions } from './jumuah';

const settings = defaultSettings();
settings.location = { ...settings.location, zone: 'America/Chicago' };
const context = computePrayerContext(new Date('2026-03-13T16:00Z'), toCalcSettings(settings));
const withSessions = (sessions: JumuahSession[]) => ({ ...settings, friday: createFriday('', sessions) });

test('jumuah is at dhuhr until the masjid names its sessions', () => {
  expect(jumuahSessions(context, settings)).toEqual([
    { khutbah: null, prayer: context.today.dhuhr, prayerSet: false, label: '', zone: '' },
  ]);
  const sessions = [
    { khutbah: 780, prayer: 810, label: 'Main hall' },
    { khutbah: 870, prayer: null, label: '' },
  ];
  expect(jumuahSessions(context, withSessions(sessions))).toEqual([
    {
      khutbah: new Date('2026-03-13T18:00Z'),
      prayer: new Date('2026-03-13T18:30Z'),
      prayerSet: true,
      label: 'Main hall',
      zone: 'America/Chicago',
    },
    {
      khutbah: new Date('2026-03-13T19:30Z'),
      prayer: new Date('2026-03-13T19:30Z'),
      prayerSet: false,
      label: '',
      zone: 'America/Chicago',
    },
  ]);
});

test('a session goes by its own name, or by its number among several', () => {
  const i18n = createI18n();
  const unnamed = { label: '' };
  expect(jumuahSessionName([{ label: 'Main hall' }, unnamed], 0, i18n)).toBe('Main hall');
  expect(jumuahSessionName([{ label: 'Main hall' }, unnamed], 1, i18n)).toBe('2nd Jumu’ah');
  expect(jumuahSessionName([unnamed], 0, i18n)).toBe('');
});
