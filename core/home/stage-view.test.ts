import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { defaultDeviceRecords, defaultPersonRecords } from '@/core/document/records';
import { STAGE_KINDS, type StageKind } from '@/core/document/terms';
import { toCalcSettings } from '@/core/document/updaters';
import { computePrayerContext } from '@/core/prayer/context';
import { createI18n } from '@/core/text/i18n';
import { stageView } from './stage-view';

const location = { label: 'London', lat: 51.5074, lng: -0.1278, zone: 'Europe/London' };

function stageAt(
  time: string,
  ambient: Partial<Settings['ambient']> = {},
  worlds = STAGE_KINDS as readonly StageKind[],
  notificationsOn = true,
) {
  const settings = defaultSettings();
  const londoner = { ...settings, location, ambient: { ...settings.ambient, ...ambient } };
  const context = computePrayerContext(new Date(time), toCalcSettings(londoner));
  return stageView(context, londoner, createI18n(), {
    person: defaultPersonRecords(),
    device: defaultDeviceRecords(),
    notificationsOn,
    worlds,
  });
}

const MONDAY = '2026-05-04T14:00Z';
const RAMADAN = '2026-03-10T14:00Z';

test('the stage has the worlds that are wanted and can be drawn', () => {
  const { kinds, names, index } = stageAt(RAMADAN, { ayah: false, stageMode: 'names' });
  expect(kinds).toEqual(['prayer', 'season', 'names', 'falak', 'calendar']);
  expect(names).toEqual(['Prayer times', 'Ramadan', 'Asma ul Husna', 'Falak', 'Calendar']);
  expect(kinds[index]).toBe('names');
  expect(stageAt(RAMADAN, {}, ['prayer', 'ayah']).kinds).toEqual(['prayer', 'ayah']);
});

test('a chosen world that is away gives way to the prayer, and comes back', () => {
  const chosen = (time: string, stageMode: StageKind, worlds?: readonly StageKind[]) => {
    const { kinds, index } = stageAt(time, { stageMode }, worlds);
    return kinds[index];
  };
  expect(chosen(MONDAY, 'season')).toBe('prayer');
  expect(chosen(RAMADAN, 'season')).toBe('season');
  expect(chosen(MONDAY, 'falak', ['prayer', 'ayah'])).toBe('prayer');
  expect(chosen(MONDAY, 'falak')).toBe('falak');
});

test.each([
  [RAMADAN, 'Day 21 of Ramadan', false],
  ['2026-03-10T20:00Z', 'Night 22 · the last ten nights', true],
  ['2026-03-11T20:00Z', 'Night 23 · an odd night of the last ten', true],
  ['2026-03-01T20:00Z', 'Night 13 of Ramadan', false],
  [MONDAY, '', false],
])('at %s the chip says "%s"', (time, day, dim) => {
  const { pills, view } = stageAt(time);
  expect(pills).toEqual({ day, quiet: '' });
  expect(view.dim).toBe(dim);
});

test('where nothing can sound, no sign says that something does', () => {
  const signWith = (notificationsOn: boolean) =>
    stageAt(MONDAY, {}, STAGE_KINDS, notificationsOn).view.hero.sign.sound;
  expect([signWith(true), signWith(false)]).toEqual(['adhan', 'silent']);
});
