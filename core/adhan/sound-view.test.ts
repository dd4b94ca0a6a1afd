import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { defaultDeviceRecords } from '@/core/document/records';
import { withAdhanSound } from '@/core/document/updaters';
import { zoneInstant } from '@/core/prayer/civil-date';
import { perPrayer } from '@/core/prayer/terms';
import { createI18n } from '@/core/text/i18n';
import { quietFor } from './sound';
import { adhanSoundDone, adhanSoundPill, adhanSoundSheet, adhanSoundSummary } from './sound-view';

const i18n = createI18n();
const zone = 'Africa/Cairo';
const cairo: Settings = {
  ...defaultSettings(),
  setupComplete: true,
  location: { label: 'Cairo', lat: 30.04, lng: 31.24, zone },
};
const device = defaultDeviceRecords();
const now = zoneInstant('2026-05-10', 14 * 60, zone);
const sheet = (settings: Settings, more: Partial<Parameters<typeof adhanSoundSheet>[0]> = {}) =>
  adhanSoundSheet({ settings, device, now, i18n, notificationsOn: true, ...more });
const selected = (choices: { sound: string; selected: boolean }[]) =>
  choices.filter((choice) => choice.selected).map(({ sound }) => sound);

test('the sheet shows each prayer with its sound, and the one that all share', () => {
  const view = sheet(withAdhanSound(cairo, 'fajr', 'vibrate'), { focus: 'asr' });
  expect(view.rows.map(({ choices }) => selected(choices))).toEqual([
    ['vibrate'],
    ['adhan'],
    ['adhan'],
    ['adhan'],
    ['adhan'],
  ]);
  expect(selected(view.all.choices)).toEqual([]);
  expect(selected(sheet(withAdhanSound(cairo, 'all', 'silent')).all.choices)).toEqual(['silent']);
  expect(view.rows.filter(({ focus }) => focus).map(({ name }) => name)).toEqual(['Asr']);
  expect(view.rows[0].choices[0].a11y).toBe('Adhan for Fajr');

  const off = { ...cairo, adhan: { ...cairo.adhan, enabled: perPrayer((prayer) => prayer !== 'isha') } };
  expect(sheet(off).rows[4]).toMatchObject({ off: true, time: 'Off in Settings → Adhan' });
});

test('where there are no prayer times, the sounds can be chosen all the same', () => {
  const pole = sheet({ ...cairo, location: { label: 'Pole', lat: 90, lng: 0 } });
  expect(pole.rows.map(({ time, off }) => [time, off])).toEqual(Array(5).fill(['', false]));
  expect(pole.quiet).toMatchObject({ options: [{ enabled: false }, { enabled: true }, { enabled: false }] });
});

test('in Ramadan maghrib is iftar', () => {
  const ramadan = zoneInstant('2026-03-01', 12 * 60, zone);
  expect(sheet(cairo, { now: ramadan }).rows[3]).toMatchObject({
    name: 'Maghrib · iftar',
    choices: [{ a11y: 'Adhan for Maghrib' }, {}, {}],
  });
  expect(sheet(cairo).rows[3].name).toBe('Maghrib');
});

test('without notifications the sheet warns, and offers what the phone still allows', () => {
  const off = sheet(cairo, { notificationsOn: false, canAskAgain: true });
  expect(off).toMatchObject({ enabled: false, warning: { action: 'ask', label: 'Allow' } });
  expect(!off.quiet.on && off.quiet.options.some(({ enabled }) => enabled)).toBe(false);
  expect(sheet(cairo, { notificationsOn: false }).warning?.label).toBe('Open settings');
  const unknown = sheet(cairo, { notificationsOn: null });
  expect(unknown).toMatchObject({ enabled: true, warning: null });
  expect(!unknown.quiet.on && unknown.quiet.options.map(({ enabled }) => enabled)).toEqual([
    true,
    true,
    true,
  ]);
});

test('a running quiet span is told everywhere, after missing notifications', () => {
  const quiet = { ...device, quiet: quietFor('twoHours', cairo, now) };
  const time = i18n.time(new Date(Number(now) + 7_200_000));
  expect(sheet(cairo, { device: quiet }).quiet).toEqual({
    on: true,
    text: `Quiet until ${time}`,
    undo: 'Undo',
  });
  expect(adhanSoundPill(quiet, now, i18n, null)).toEqual({
    kind: 'quiet',
    text: `Adhans quiet until ${time}`,
  });
  expect(adhanSoundPill(quiet, now, i18n, false)?.kind).toBe('notifyOff');
  expect(adhanSoundPill(device, now, i18n, true)).toBeNull();
});

test('short texts for the settings and after a choice', () => {
  const some = withAdhanSound(withAdhanSound(cairo, 'fajr', 'vibrate'), 'isha', 'silent');
  expect(adhanSoundSummary(some, i18n)).toBe('Fajr Vibrate · Isha Silent');
  expect(adhanSoundSummary(cairo, i18n)).toBe('Adhan at all five');
  expect(adhanSoundDone('all', 'vibrate', cairo, i18n)).toBe('All five: Vibrate');

  const off = { ...cairo, adhan: { ...cairo.adhan, enabled: { ...cairo.adhan.enabled, isha: false } } };
  expect(adhanSoundSummary(off, i18n)).toBe('Isha Off');
  expect(adhanSoundDone('fajr', 'adhan', off, i18n)).toBe('Fajr: Adhan');
  expect(adhanSoundDone('all', 'adhan', off, i18n)).toBe(
    'All five: Adhan. Still off in Settings → Adhan: Isha',
  );
});
