import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { CITIES } from './sample';
import { lookPlaceZones, placeZoneToFill, withMasjidZoneFilled, withPlaceZoneFilled } from './zone-fill';

const now = new Date('2026-03-10T18:00Z');
const detroit = { lat: 42.33, lng: -83.05 };

test('a place takes the phone’s zone where both keep one clock, else the listed one', () => {
  const listed = lookPlaceZones(CITIES, detroit, now);
  expect(listed).toMatchObject({ own: 'America/Detroit', zones: ['America/Detroit'] });
  expect(listed.near).toContain('America/Toronto');
  const fill = (phone: string) => placeZoneToFill(phone, listed, now);
  expect(['America/New_York', 'Europe/London', ''].map(fill)).toEqual([
    'America/New_York',
    'America/Detroit',
    'America/Detroit',
  ]);
  const atSea = lookPlaceZones(CITIES, { lat: -48.9, lng: -123.4 }, now);
  expect(placeZoneToFill('Europe/London', atSea, now)).toBe('');
});

test('a zone is filled in only for the place it was looked up for', () => {
  const settings = { ...defaultSettings(), setupComplete: true, location: { label: 'Detroit', ...detroit } };
  const filled = withPlaceZoneFilled(settings, detroit, 'America/Detroit');
  expect(filled.location.zone).toBe('America/Detroit');
  expect(withPlaceZoneFilled(filled, detroit, 'America/Toronto')).toBe(filled);
  expect(withPlaceZoneFilled(settings, { ...detroit, lat: 42.3301 }, 'America/Detroit')).toBe(settings);
  expect(withPlaceZoneFilled(settings, detroit, 'not a zone')).toBe(settings);

  const place = { id: null, name: 'Corner musalla', website: null, ...detroit };
  const following = { ...settings, masjid: { ...settings.masjid, place } };
  const known = withMasjidZoneFilled(following, detroit, 'America/Detroit');
  expect(known.masjid.zone).toBe('America/Detroit');
  expect(withMasjidZoneFilled(known, detroit, 'America/Toronto')).toBe(known);
  expect(withMasjidZoneFilled(settings, detroit, 'America/Detroit')).toBe(settings);
});
