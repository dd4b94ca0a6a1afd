import { describe, expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { computePrayerContext } from '@/core/prayer/context';
import { createI18n } from '@/core/text/i18n';
import { placeCity } from '@/core/text/place-city';
import { CITIES } from './sample';
import {
  keepsClockOf,
  listedZoneAt,
  placeZonesFrom,
  placeZonesKept,
  stillHereAsk,
  stillHereKey,
  timesMovedAsk,
  withPlaceZones,
  withStillHereEnded,
  withStillHereKept,
  withTimesMovedAsked,
} from './travel';
import { stillHereSheet, timesMovedSheet } from './travel-texts';

const now = new Date('2026-03-10T18:00Z');
const chicago = { label: 'Chicago, Illinois', lat: 41.85, lng: -87.65, zone: 'America/Chicago' };
const settings = { ...defaultSettings(), location: chicago, setupComplete: true };
const device = { placeZone: null, stillHereKept: null, timesMovedAsked: false };

describe('the clocks of a place', () => {
  test('are one for each set of offsets, the own zone first', () => {
    expect(placeZonesFrom('America/Detroit', ['America/Toronto', 'America/Detroit'], now)).toEqual([
      'America/Detroit',
    ]);
    // Both are seven hours behind in winter, but Phoenix has no summer time.
    expect(placeZonesFrom('', ['America/Phoenix', 'No/Zone', 'America/Denver'], now)).toEqual([
      'America/Phoenix',
      'America/Denver',
    ]);
    expect(keepsClockOf('Asia/Calcutta', ['Asia/Kolkata'], now)).toBe(true);
    expect(keepsClockOf('America/Phoenix', ['America/Denver'], new Date('2026-01-10T00:00Z'))).toBe(false);
    expect(keepsClockOf('No/Zone', ['No/Zone'], now)).toBe(false);
  });

  test('are found in the list of cities', () => {
    expect(listedZoneAt(CITIES, chicago.lat, chicago.lng)).toBe('America/Chicago');
    expect(listedZoneAt(CITIES, -48.9, -123.4)).toBe(''); // farthest from all land
  });

  test('are remembered for the very place, as many as fit', () => {
    expect(placeZonesKept(device, chicago)).toBeUndefined();
    const known = withPlaceZones(device, chicago, ['America/Chicago', 'America/New_York']);
    expect(placeZonesKept(known, chicago)).toEqual(['America/Chicago', 'America/New_York']);
    expect(placeZonesKept(known, { ...chicago, lat: 41.8501 })).toBeUndefined();
    expect(withPlaceZones(known, chicago, ['America/Chicago', 'America/New_York'])).toBe(known);
    expect(placeZonesKept(withPlaceZones(device, chicago, []), chicago)).toEqual([]);

    const long = ['a', 'b', 'c'].map((letter) => letter.repeat(60));
    const cut = withPlaceZones(device, chicago, long);
    expect(placeZonesKept(cut, chicago)).toEqual(long.slice(0, 1));
  });
});

describe('whether the phone has travelled', () => {
  const phone = { zone: 'America/New_York', offsetMinutes: -240 };
  const asked = { settings, placeZones: ['America/Chicago'], phone, device, now };

  test('is asked when its clock is none of the place, until it is answered', () => {
    const question = stillHereAsk(asked);
    expect(question).toEqual({
      key: 'America/New_York|41.85,-87.65',
      label: 'Chicago, Illinois',
      diffMinutes: 60,
    });
    const kept = withStillHereKept(device, question?.key ?? '');
    expect(stillHereAsk({ ...asked, device: kept })).toBeNull();
    expect(withStillHereKept(kept, question?.key ?? '')).toBe(kept);
    const further = { zone: '', offsetMinutes: 0 };
    expect(stillHereAsk({ ...asked, device: kept, phone: further })?.key).toBe('0|41.85,-87.65');
    const key = stillHereKey(phone, chicago);
    expect(withStillHereEnded(kept, key)).toBe(kept);
    const back = withStillHereEnded(kept, stillHereKey(further, chicago));
    expect(stillHereAsk({ ...asked, device: back })?.key).toBe(key);
  });

  test.each([
    ['the clocks agree', { placeZones: ['America/Chicago', 'America/Detroit'] }],
    ['no clock is known', { placeZones: ['No/Zone'] }],
    ['the place follows the phone', { settings: { ...settings, followLocation: true } }],
    ['the place is not chosen yet', { settings: { ...settings, setupComplete: false } }],
  ])('is not asked while %s', (_why, change) => {
    expect(stillHereAsk({ ...asked, ...change })).toBeNull();
  });
});

test('following while closed is offered once, after a move', () => {
  const moved = { from: 'Chicago, Illinois', to: 'Makkah, Makkah Region' };
  const following = { ...settings, followLocation: true };
  const asked = { settings: following, moved, closedPossible: true, device };
  expect(timesMovedAsk(asked)).toBe(moved);
  expect(timesMovedAsk({ ...asked, device: withTimesMovedAsked(device) })).toBeNull();
  expect(timesMovedAsk({ ...asked, closedPossible: false })).toBeNull();
  expect(timesMovedAsk({ ...asked, settings: { ...following, followClosed: true } })).toBeNull();
  expect(timesMovedAsk({ ...asked, settings })).toBeNull();
});

describe('the texts', () => {
  const i18n = createI18n();
  const context = computePrayerContext(now, toCalcSettings(settings));
  const question = { key: '', label: chicago.label, diffMinutes: 120 };

  test.each([
    ['Chicago, Illinois', 'Chicago'],
    [' Makkah, Makkah Region', 'Makkah'],
    ['Near Springfield, Illinois', null],
    ['Custom location', null],
    ['', null],
  ])('find in "%s" the city %s', (label, city) => {
    expect(placeCity(label, i18n)).toBe(city);
  });

  test.each([
    [120, '2 hours ahead of Chicago'],
    [60, 'an hour ahead of Chicago'],
    [-90, '1 hour 30 minutes behind Chicago'],
    [45, '45 minutes ahead of Chicago'],
  ])('tell %i minutes as "%s"', (diffMinutes, note) => {
    expect(stillHereSheet({ ...question, diffMinutes }, context, i18n).clockNote).toBe(note);
  });

  test('name the city and the prayer there, or do without', () => {
    const named = stillHereSheet(question, context, i18n);
    expect([named.chip, named.prayerLabel, named.keep]).toEqual([
      'Still in Chicago?',
      'Chicago’s Dhuhr',
      'Keep Chicago',
    ]);
    expect(named.prayerTime).toBe(i18n.time(context.next.start));
    const plain = stillHereSheet({ ...question, label: '' }, context, i18n);
    expect([plain.prayerLabel, plain.clockNote]).toEqual(['Dhuhr there', '2 hours ahead of that place']);
    const moved = timesMovedSheet({ from: '', to: 'Makkah, Makkah Region' }, i18n);
    expect(moved.title).toBe('Prayer times moved to Makkah');
    expect(moved.body).toContain('still for the place before');
  });
});
