import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { createI18n } from '@/core/text/i18n';
import { type ChosenPlace, placeNote, typedCoordinates, withChosenPlace } from './chosen-place';

const i18n = createI18n();
const makkah: ChosenPlace = {
  label: 'Makkah',
  lat: 21.43,
  lng: 39.83,
  country: 'SA',
  follow: false,
  zone: 'Asia/Riyadh',
};
const fresh = defaultSettings();
const settled = { ...fresh, setupComplete: true, schoolAsked: true };

test('a place brings its country’s method until the first run is over', () => {
  expect(withChosenPlace(fresh, makkah)).toEqual({
    ...fresh,
    location: { label: 'Makkah', lat: 21.43, lng: 39.83, zone: 'Asia/Riyadh' },
    method: 'ummalqura',
    setupComplete: true,
  });
  expect(withChosenPlace({ ...fresh, setupComplete: true }, makkah).method).toBe('ummalqura');
  expect(withChosenPlace(settled, makkah).method).toBe(settled.method);
  expect(withChosenPlace(fresh, { ...makkah, country: null }).method).toBe(fresh.method);
  // The zone before was another place's.
  expect(withChosenPlace(settled, { ...makkah, zone: '' }).location).not.toHaveProperty('zone');
});

test('a user whose phone was followed is told that it no longer is', () => {
  const followed = { ...settled, followLocation: true };
  expect(placeNote(followed, makkah, i18n)).toBe('Saved: Makkah. Velmo no longer follows your location.');
  expect(placeNote(followed, { ...makkah, follow: true }, i18n)).toBeNull();
  expect(placeNote(settled, makkah, i18n)).toBeNull();
  expect(placeNote({ ...followed, setupComplete: false }, makkah, i18n)).toBeNull();
});

test.each([
  ['41,8512', ' -87.654 ', { lat: 41.8512, lng: -87.654 }],
  ['+90', '-180', { lat: 90, lng: -180 }],
  ['90.1', '0', null],
  ['0', '180.5', null],
  ['4e1', '0', null],
  ['.5', '0', null],
  ['1,2,3', '0', null],
  ['41', '', null],
])('the coordinates "%s" and "%s"', (lat, lng, point) => {
  expect(typedCoordinates(lat, lng)).toEqual(point);
});
