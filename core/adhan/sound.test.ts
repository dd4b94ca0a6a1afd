import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { defaultDeviceRecords, type QuietRecord } from '@/core/document/records';
import { toCalcSettings, withAdhanSound } from '@/core/document/updaters';
import { zoneInstant } from '@/core/prayer/civil-date';
import { dayEvents } from '@/core/prayer/day';
import { FARD, perPrayer } from '@/core/prayer/terms';
import {
  adhanSignAt,
  adhanSoundAt,
  adhanTapTarget,
  quietEndsAt,
  quietFor,
  soundOverridesKey,
  todayAdhans,
} from './sound';

const MINUTE = 60_000;
const ZONE = 'Africa/Cairo';
const cairo: Settings = {
  ...defaultSettings(),
  setupComplete: true,
  location: { label: 'Cairo', lat: 30.04, lng: 31.24, zone: ZONE },
};
const noAdhan: Settings = { ...cairo, adhan: { ...cairo.adhan, enabled: perPrayer(() => false) } };
const day = dayEvents('2026-05-10', toCalcSettings(cairo));
const nextFajr = dayEvents('2026-05-11', toCalcSettings(cairo)).fajr;

const at = (hour: number, minute = 0) => zoneInstant('2026-05-10', hour * 60 + minute, ZONE);
const later = (instant: Date, ms: number) => new Date(Number(instant) + ms);
const quiet = (record: QuietRecord | null) => ({ ...defaultDeviceRecords(), quiet: record });

test('a quiet span silences what it covers and nothing else', () => {
  const now = at(14);
  const events = [
    ...FARD.slice(1).map((prayer) => ({ prayer, at: day[prayer] })),
    { prayer: FARD[0], at: nextFajr },
  ];
  const silencedBy = (span: QuietRecord['span']) => {
    const device = quiet(quietFor(span, cairo, now));
    return events
      .filter((event) => adhanSoundAt(cairo, device, event) === 'silent')
      .map(({ prayer }) => prayer);
  };
  expect(silencedBy('next')).toEqual(['asr']);
  expect(silencedBy('untilFajr')).toEqual(['asr', 'maghrib', 'isha']);
  expect(silencedBy('twoHours')).toEqual([]); // asr comes at 16:32
  expect(adhanSoundAt(cairo, null, { prayer: 'asr', at: day.asr })).toBe('adhan');
});

test('a span that would silence nothing is not offered', () => {
  expect(quietFor('next', noAdhan, at(14))).toBeNull();
  expect(quietFor('next', { ...cairo, setupComplete: false }, at(14))).toBeNull();
  expect(quietFor('twoHours', noAdhan, at(14))).not.toBeNull();
  expect(quietFor('untilFajr', cairo, day.fajr)?.until).toBe(Number(nextFajr) - 1);
});

test('the end of a quiet span is told in whole minutes, while it runs', () => {
  const now = later(at(14), 30_000);
  const end = (span: QuietRecord['span']) => quietEndsAt(quiet(quietFor(span, cairo, now)), now);
  expect(end('twoHours')).toEqual(at(16, 1));
  expect(end('next')).toEqual(later(day.asr, MINUTE));
  expect(end('untilFajr')).toEqual(nextFajr);
  const device = quiet(quietFor('twoHours', cairo, now));
  expect(quietEndsAt(device, later(now, -MINUTE + 1))).not.toBeNull(); // chosen since the last whole minute
  expect(quietEndsAt(device, later(now, -MINUTE))).toBeNull();
  expect(quietEndsAt(device, later(now, 120 * MINUTE + 1))).toBeNull();
});

test('the adhans of today, a late isha among them', () => {
  const isha = perPrayer((prayer) => (prayer === 'isha' ? 300 : 0));
  const late = {
    ...cairo,
    adhan: { ...cairo.adhan, delayMinutes: isha, enabled: perPrayer((p) => p !== 'asr') },
  };
  const today = todayAdhans(withAdhanSound(late, 'dhuhr', 'vibrate'), quiet(null), at(14));
  expect(today.dhuhr).toEqual({ at: day.dhuhr, sound: 'vibrate' });
  expect(today.asr).toEqual({ at: null, sound: 'off' });
  expect(today.isha).toEqual({ at: later(day.isha, 300 * MINUTE), sound: 'adhan' });
  expect(Number(today.isha.at)).toBeGreaterThan(Number(at(24)));
});

test('the sign beside a prayer knows a span chosen since the last minute', () => {
  const tick = at(14);
  const device = quiet(quietFor('twoHours', cairo, later(tick, 20_000)));
  const sign = (now: Date, adhanAt: Date, settings = cairo) =>
    adhanSignAt(settings, device, now, 'dhuhr', adhanAt);
  expect(sign(tick, day.dhuhr)).toBe('silent');
  expect(sign(later(tick, -MINUTE), day.dhuhr)).toBe('adhan');
  expect(sign(tick, at(17))).toBe('adhan'); // still to come, after the span
  expect(sign(tick, day.dhuhr, noAdhan)).toBe('off');
  expect(soundOverridesKey(device)).not.toBe(soundOverridesKey(quiet(null)));
});

test.each([
  ['dhuhr', 240, {}, 'adhan'],
  ['dhuhr', 249, {}, 'home'],
  ['fajr', 300, {}, 'adhan'],
  ['fajr', 303, {}, 'home'],
  ['dhuhr', -1, {}, 'home'],
  ['dhuhr', 10, { sound: 'vibrate', silent: true }, 'home'],
  ['dhuhr', 10, { silent: true }, 'home'],
  ['dhuhr', 10, { quietNow: true }, 'home'],
] as const)('a tap on %s after %i s %o leads to: %s', (prayer, seconds, how, target) => {
  const tap = { prayer, firedAt: 0, now: seconds * 1000, silent: false, quietNow: false, ...how };
  expect(adhanTapTarget(tap)).toBe(target);
});
