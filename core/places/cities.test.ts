import { expect, test } from 'vitest';
import { citiesInZone, cityLabel, methodForCountry, nearestCity, searchCities, zonesWithin } from './cities';
import { CITIES as index } from './sample';

const search = (text: string, limit = 50) => searchCities(index, text, limit).map(cityLabel);

test.each([
  ['SAO PAULO', 'São Paulo, BR'],
  ['chic', 'Chicago, Illinois'],
  ['diyarbakir', 'Diyarbakır, Diyarbakır Province'],
  ['hong k', 'Hong Kong, HK'],
  ['xi an', 'Xi’an, Shaanxi'],
  ['san jose ca', 'San Jose, California'],
  ['paris fr', 'Paris, Île-de-France'],
  ['paris tex', 'Paris, Texas'],
])('"%s" finds %s first', (text, label) => {
  expect(search(text)[0]).toBe(label);
});

test('names that begin with the text come before those that hold it, and larger cities first', () => {
  const names = searchCities(index, 'york', 50).map((city) => city.name);
  expect(names.slice(0, 2)).toEqual(['York', 'York']);
  expect(names.indexOf('New York City')).toBeGreaterThan(names.lastIndexOf('York'));
  expect(search('san', 3)).toEqual(search('san', 50).slice(0, 3));
});

test.each(['', ' ,; ', 'illinois chicago', 'القاهرة', 'paris zz'])('"%s" finds nothing', (text) => {
  expect(search(text)).toEqual([]);
});

test('the cities around a point', () => {
  const elPaso = [31.759, -106.487] as const;
  expect(nearestCity(index, ...elPaso, 25)?.name).toBe('El Paso');
  expect(zonesWithin(index, ...elPaso, 60)).toEqual(['America/Denver', 'America/Ciudad_Juarez']);
  expect(nearestCity(index, -48.9, -123.4, 100)).toBeNull();
  expect(zonesWithin(index, -48.9, -123.4, 100)).toEqual([]);
});

test.each([
  ['Yuma ari', 'America/Phoenix'],
  ['Chaman', 'Asia/Karachi'],
  ['Dandong', 'Asia/Shanghai'],
  ['Dili', 'Asia/Dili'],
  ['Ayvalik', 'Europe/Istanbul'],
  ['Hanoi', 'Asia/Ho_Chi_Minh'],
])('%s keeps its own country’s clock, %s', (city, zone) => {
  expect(searchCities(index, city, 1)[0].tz).toBe(zone);
});

test('a zone is found under its old name too', () => {
  const [largest] = citiesInZone(index, 'Asia/Kolkata', 50);
  expect(largest).toMatchObject({ name: 'Mumbai', country: 'IN', tz: 'Asia/Kolkata' });
  expect(citiesInZone(index, 'Asia/Calcutta', 1)).toEqual([largest]);
  expect(citiesInZone(index, 'Atlantis/Capital', 50)).toEqual([]);
});

test('a country brings its calculation method', () => {
  expect(['US', 'SA', 'EG', 'IN', 'GB', ''].map(methodForCountry)).toEqual([
    'isna',
    'ummalqura',
    'egyptian',
    'karachi',
    'mwl',
    'mwl',
  ]);
});
