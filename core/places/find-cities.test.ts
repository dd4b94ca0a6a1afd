import { expect, test } from 'vitest';
import { cityLabel, searchCities } from './cities';
import { findCities } from './find-cities';
import { OTHER_NAMES } from './other-names';
import { CITIES } from './sample';

test.each([
  ['Sao Pualo', 'São Paulo, BR'],
  ['Londn', 'London, England'],
  ['istambul', 'Istanbul, TR'],
  ['Tromso', 'Tromsø, Troms'],
  ['Madinah', 'Medina, Medina Region'],
  ['Makkah', 'Mecca, Mecca Region'],
  ['London, UK', 'London, England'],
  ['krachi pakistan', 'Karachi, Sindh'],
  ['Al Madinah', 'Medina, Medina Region'],
  ['mekka', 'Mecca, Mecca Region'],
  ['al-Qahirah', 'Cairo, EG'],
  ['halab', 'Aleppo, SY'],
  ['Kiev', 'Kyiv, Kyiv City'],
  ['St. Petersburg', 'Saint Petersburg, St.-Petersburg'],
  ['Bombay', 'Mumbai, Maharashtra'],
  ['mekla', 'Mekla, Tizi Ouzou'],
  ['al zzzz', undefined],
  ['qqq', undefined],
  ['zzzzzz', undefined],
])('"%s" means %s', (typed, meant) => {
  const [first] = findCities(CITIES, typed, 50);
  expect(first && cityLabel(first)).toBe(meant);
});

test('every other name leads to a listed city', () => {
  const lost = Object.entries(OTHER_NAMES).flatMap(([city, names]) =>
    names.split(', ').filter((name) => {
      const [wanted] = searchCities(CITIES, city, 1);
      return !wanted || findCities(CITIES, name, 1)[0]?.lat !== wanted.lat;
    }),
  );
  expect(lost).toEqual([]);
});
