import { expect, test } from 'vitest';
import { linkedMode, verseLink, widgetLink } from './links';

test('what is tapped outside the app opens its place in it', () => {
  expect(widgetLink('prayerWidget')).toBe('velmo://?mode=prayer');
  expect(widgetLink('ayahEmpty')).toBe('velmo://?mode=ayah');
  expect(widgetLink('ayahQuestion')).toBe('velmo://');
  expect(widgetLink('ayahVerse', '2:255')).toBe('velmo://surah/2?ayah=255&from=ayah-of-day');
  expect(verseLink('2:255', true)).toBe('velmo://surah/2?ayah=255&play=1&from=ayah-of-day');
});

test.each(['', '2:', ':5', '2:255:3', '2:255:'])('the verse key "%s" opens no more than the app', (key) => {
  expect(widgetLink('ayahNight', key)).toBe('velmo://');
});

test.each([
  ['names', 'names'],
  ['falak', null], // not on the stage now
  ['Names', null],
  [['names', 'prayer'], null], // given twice
  [undefined, null],
])('a link that asks for %j shows %j', (value, mode) => {
  expect(linkedMode(value, ['prayer', 'names'])).toBe(mode);
});
