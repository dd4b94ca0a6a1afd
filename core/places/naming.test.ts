import { describe, expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { createI18n } from '@/core/text/i18n';
import { type Geocoder, movedTo, nameForFix, nameOnPhone, withPlaceFollowed, withPlaceOf } from './naming';
import { CITIES } from './sample';

const i18n = createI18n();
const KM_PER_DEGREE = 111.195;

describe('a point is named', () => {
  // No other listed city lies within 400 km.
  const northOfAliceSprings = (km: number) => ({ lat: -23.698 + km / KM_PER_DEGREE, lng: 133.881 });
  const town: Geocoder = async () => ({ city: '', subregion: 'MacDonnell', region: 'Northern Territory' });
  const broken: Geocoder = async () => {
    throw new Error('offline');
  };

  test.each([
    [24, town, 'Alice Springs, Northern Territory', 'AU'],
    [26, town, 'Near MacDonnell', null],
    [26, async () => null, 'Custom location', null],
    [26, broken, 'Custom location', null],
  ])('%i km from a city', async (km, namesAt, label, country) => {
    expect(await nameForFix(CITIES, northOfAliceSprings(km), i18n, namesAt)).toEqual({ label, country });
  });

  test.each([
    [24, 'Alice Springs, Northern Territory', 'AU'],
    [99, 'Near Alice Springs, Northern Territory', null],
    [101, 'Custom location', null],
  ])('%i km from a city, without the network', (km, label, country) => {
    expect(nameOnPhone(CITIES, northOfAliceSprings(km), i18n)).toEqual({ label, country });
  });
});

describe('a move', () => {
  const paris = { label: 'Paris, Île-de-France', lat: 48.853, lng: 2.349, zone: 'Europe/Paris' };
  const cairo = { lat: 30.06, lng: 31.25 };
  const named = { label: 'Cairo, EG', country: 'EG' };
  const settings: Settings = {
    ...defaultSettings(),
    setupComplete: true,
    followLocation: true,
    location: paris,
    method: 'isna',
  };

  test.each([
    ['another country brings its method', paris, named, 'egyptian'],
    ['within a country the method stays', { lat: 31.2, lng: 29.92 }, named, 'isna'],
    ['and so it does from the open sea', { lat: 0, lng: -30 }, named, 'isna'],
    ['and to a point that no city named', paris, { label: 'Near Giza', country: null }, 'isna'],
  ])('%s', (_, from, name, method) => {
    const before = { ...settings, location: { ...paris, ...from } };
    expect(withPlaceOf(movedTo(CITIES, before, cairo, name, 'Africa/Cairo'))(before)).toEqual({
      ...before,
      location: { label: name.label, ...cairo, zone: 'Africa/Cairo' },
      method,
    });
  });

  test('that comes late leaves alone what was chosen meanwhile', () => {
    const late = withPlaceFollowed(paris, movedTo(CITIES, settings, cairo, named, ''));
    const elsewhere = { ...settings, location: { ...paris, lat: 48.8530001 } };
    const fixed = { ...settings, followLocation: false };
    expect(late(elsewhere)).toBe(elsewhere);
    expect(late(fixed)).toBe(fixed);
    expect(late(settings).location).toEqual({ label: 'Cairo, EG', ...cairo }); // a zone is found later

    const byHand = { ...settings, method: 'karachi' } as const;
    const withinFrance = movedTo(
      CITIES,
      settings,
      { lat: 45.76, lng: 4.83 },
      { label: 'Lyon', country: 'FR' },
      '',
    );
    expect(withPlaceFollowed(paris, withinFrance)(byHand).method).toBe('karachi');
  });
});
