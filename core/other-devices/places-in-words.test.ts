import { expect, test } from 'vitest';
import { toggleBookmark, togglePageBookmark } from '@/core/document/bookmarks';
import { defaultSettings, withQuran } from '@/core/document/document';
import { createI18n } from '@/core/text/i18n';
import { ayahMarks, bookmarkRows, continueLabel, markWords } from './places-in-words';

const i18n = createI18n();

test('names what begins at an ayah, where to continue, and the bookmarks', () => {
  expect(markWords(2, 142, i18n)).toEqual({ ruku: 'Ruku 17 of 40', hizb: 'Juz 2 · Hizb 3', sajdah: '' });
  expect(markWords(96, 19, i18n).sajdah).toBe('Sajdah · a prostration of recitation');
  expect(markWords(2, 1, i18n)).toEqual({ ruku: '', hizb: '', sajdah: '' });

  const blank = defaultSettings();
  expect(continueLabel(blank, i18n)).toBe('');
  expect(continueLabel(withQuran(blank, { resume: { surah: 18, ayah: 46 } }), i18n)).toBe(
    'Continue · Al-Kahf 18:46',
  );
  const noon = new Date(2027, 0, 1, 12);
  const rows = bookmarkRows(togglePageBookmark(toggleBookmark(blank, 36, 1, noon), 604, noon), i18n);
  expect(rows.map(({ label, page }) => [label, page])).toEqual([
    ['Surah Al-Ikhlaas 112:1', 604],
    ['Surah Yaseen 36:1', undefined],
  ]);
  expect(rows[0].date).toBe('Friday, January 1');
});

test.each([
  [1, 1, { quarter: { hizb: 1, quarter: 1, juz: 1 } }],
  [2, 1, {}],
  [2, 8, { ruku: { n: 2, of: 40 } }],
  [2, 26, { quarter: { hizb: 1, quarter: 2 } }],
  [2, 142, { ruku: { n: 17, of: 40 }, quarter: { hizb: 3, quarter: 1, juz: 2 } }],
  [7, 206, { sajdah: { obligatory: false } }],
  [96, 19, { sajdah: { obligatory: true } }],
])('the marks of %i:%i', (surah, ayah, marks) => {
  expect(ayahMarks(surah, ayah)).toEqual(marks);
});
