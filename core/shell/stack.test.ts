import { expect, test } from 'vitest';
import { showsAddress } from './stack';

test.each([
  ['(tabs)', '/?mode=ayah', true],
  ['(tabs)', '/quran', true],
  ['(tabs)', '/calendar', false],
  ['surah/[n]', '/surah/2?ayah=255', true],
  ['surah/[n]', '/surah/[n]', true], // as the app itself names it
  ['settings/[section]', '/settings', false],
  ['tvs/index', '/tvs', true],
  ['hifz/lesson', '/hifz/tasmi', false],
  ['adhan', '/adhan-sound', false],
])('%s shows %s: %s', (route, address, shows) => {
  expect(showsAddress(route, address)).toBe(shows);
});
