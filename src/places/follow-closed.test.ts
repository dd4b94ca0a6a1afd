import { beforeEach, describe, expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { openStoredDocument } from '@/core/document/stored-document';
import { CITIES } from '@/core/places/sample';
import type { GeoPoint } from '@/core/prayer/geo';
import { memoryStorage } from '@/core/stored/in-memory';
import { createI18n } from '@/core/text/i18n';
import { makeFollowClosed } from './follow-closed';

const paris = { label: 'Paris, Île-de-France', lat: 48.853, lng: 2.349, zone: 'Europe/Paris' };
const cairo = { lat: 30.06, lng: 31.25 };
const followed: Settings = {
  ...defaultSettings(),
  setupComplete: true,
  followLocation: true,
  followClosed: true,
  location: paris,
};

let document: Settings;
let saves = true;
let reads = true;
let fix: GeoPoint | null;
let open = false;
let allowed = true;
let fence: GeoPoint | null;
let calls: string[];
const fenceDrawn = memoryStorage()('velmo.followClosed.fence');

const settings = openStoredDocument<Settings>({
  load: () => document,
  blank: defaultSettings,
  text: () => JSON.stringify(document),
  save: (next) => {
    if (saves) document = next;
    return saves;
  },
});
const { followWhileClosed, fenceAround, stopFence, onFence } = makeFollowClosed({
  location: {
    hasFence: async () => fence !== null,
    drawFence: async (_, { lat, lng }) => {
      calls.push('draw');
      fence = { lat, lng };
    },
    removeFence: async () => {
      if (!allowed) throw new Error('Not authorized to use background location services');
      fence = null;
    },
  },
  quietFix: async () => fix,
  fence: fenceDrawn,
  cities: async () => CITIES,
  settings: { ...settings, refresh: () => reads && settings.refresh() },
  texts: () => createI18n(),
  inForeground: () => open,
  reportFence: () => {},
  reschedule: async ({ location }) => void calls.push(`adhans of ${location.label}`),
  notify: async (title) => void calls.push(title),
});

beforeEach(() => {
  document = followed;
  [saves, reads, open, fence, fix, calls] = [true, true, false, paris, cairo, []];
  fenceDrawn.update(() => '');
});

describe('a phone that has left its circle while the app is closed', () => {
  test('moves the place with its method, adhans and fence, and notifies the user', async () => {
    expect(await followWhileClosed('out')).toBe('moved');
    expect(document).toMatchObject({ location: { label: 'Cairo, EG', ...cairo }, method: 'egyptian' });
    expect(calls).toEqual(['adhans of Cairo, EG', 'draw', 'Prayer times are now for Cairo, EG']);
    expect(fence).toEqual(cairo);
  });

  test('plans also near its place: the phone may have stopped it before it was done', async () => {
    fix = { lat: paris.lat + 0.17, lng: paris.lng };
    await followWhileClosed('out');
    expect(calls).toEqual(['adhans of Paris, Île-de-France', 'draw']);
  });

  test('sends no notice while the app is in the foreground', async () => {
    open = true;
    await followWhileClosed('out');
    expect(calls).toEqual(['adhans of Cairo, EG', 'draw']);
  });

  test('doesn’t replace a place that the user chose while it was locating', async () => {
    for (const choice of [{ location: { ...paris, lat: 45.76 } }, { followClosed: false }]) {
      document = followed;
      const chosen = { ...followed, ...choice };
      fix = cairo;
      const looking = followWhileClosed('out');
      document = chosen;
      expect(await looking).toBe('kept');
      expect(document).toBe(chosen);
    }
  });

  test.each<[string, () => void]>([
    ['enter', () => {}],
    ['nofix', () => (fix = null)],
    ['recentred', () => (fix = { lat: paris.lat + 0.17, lng: paris.lng })],
    ['failed', () => (saves = false)],
    ['failed', () => (reads = false)],
    ['off', () => (document = { ...followed, followLocation: false })],
  ])('%s', async (outcome, arrange) => {
    arrange();
    const before = document;
    expect(await followWhileClosed(outcome === 'enter' ? 'in' : 'out')).toBe(outcome);
    expect(document).toBe(before);
    expect(calls).not.toContain('adhans of Cairo, EG');
    expect(fence).toEqual(outcome === 'off' ? null : outcome === 'recentred' ? fix : paris);
  });
});

test('the fence is drawn once for a place, in the order of the calls', async () => {
  fence = null;
  await Promise.all([fenceAround(paris), stopFence(), fenceAround(cairo), fenceAround(cairo)]);
  expect(calls).toEqual(['draw', 'draw']);
  expect(fence).toEqual(cairo);
  fence = null; // the phone has forgotten it
  await fenceAround(cairo);
  expect(fence).toEqual(cairo);
});

test('a fence that the phone has dropped, or could not remove for want of the permission, is drawn anew', async () => {
  await fenceAround(paris);
  allowed = false;
  await stopFence();
  allowed = true;
  await fenceAround(paris);
  await onFence({ error: 'Geofencing not available.' });
  await fenceAround(paris);
  expect(calls).toEqual(['draw', 'draw', 'draw']);
});
