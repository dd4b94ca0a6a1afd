import { expect, test } from 'vitest';
import { isBookmarked, isPageBookmarked, toggleBookmark, togglePageBookmark } from './bookmarks';
import { defaultSettings } from './document';

const blank = defaultSettings();

test('an ayah and its page are marked apart, and each is let go of by itself', () => {
  const both = togglePageBookmark(toggleBookmark(blank, 2, 77), 12, new Date(5));
  expect(both.quran.bookmarks).toMatchObject([
    { surah: 2, ayah: 77 },
    { surah: 2, ayah: 77, page: 12, at: 5 },
  ]);
  const page = toggleBookmark(both, 2, 77);
  expect([isBookmarked(page, 2, 77), isPageBookmarked(page, 12)]).toEqual([false, true]);
  expect(togglePageBookmark(page, 12).quran.bookmarks).toEqual([]);
  for (const none of [0, 605, 1.5]) expect(togglePageBookmark(both, none)).toBe(both);
});

test('the last hundred are kept', () => {
  let settings = blank;
  for (let ayah = 1; ayah <= 101; ayah++) settings = toggleBookmark(settings, 2, ayah);
  expect(settings.quran.bookmarks).toHaveLength(100);
  expect([isBookmarked(settings, 2, 1), isBookmarked(settings, 2, 101)]).toEqual([false, true]);
});
