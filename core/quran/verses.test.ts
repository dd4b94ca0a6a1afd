import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { bundledText } from './bundled-text';
import { quranCardView, quranTextSize } from './verse-card';
import { ayahOfTheDay, collectionSizes, collectionVerses, curatedVerses } from './verses';

const verses = curatedVerses();
const i18n = createI18n();

test('the verses are those of the texts, and fall into their themes', () => {
  const text = bundledText('ar', 'en');
  for (const { surah, from, to, arabic, translation } of verses) {
    expect(arabic).toEqual(text.surah('ar', surah).slice(from - 1, to));
    expect(translation).toEqual(text.surah('en', surah).slice(from - 1, to));
  }
  expect(collectionSizes(verses).map(({ count }) => count)).toEqual([88, 7, 8, 7, 7, 9, 8, 9, 9, 7, 9, 8]);
  expect(new Set(verses.map(({ ref }) => ref)).size).toBe(92);
  expect(new Set(verses.map(({ surah }) => surah)).size).toBe(44);
  expect(collectionSizes([])).toEqual([{ id: 'all', count: 0 }]);
});

test('each day has its verse', () => {
  const all = collectionVerses(verses, 'all');
  const on = (day: number, ramadan = false, theme: 'all' | 'hope' | 'fasting' = 'all') =>
    ayahOfTheDay(verses, new Date(2024, 2, day, 23, 59), ramadan, theme);
  expect(on(1)).toBe(all[71]);
  expect(on(2)).toBe(all[72]);
  expect(on(18)).toBe(all[0]);
  expect(on(1, false, 'fasting')).toBe(all[71]);
  expect(on(1, true, 'hope')?.theme).toBe('hope');
  expect(on(1, true)?.tags).toContain('ramadan');
  expect(ayahOfTheDay([], new Date())).toBeNull();
});

test('a card shows the Arabic, the translation, or both, and names the chosen collection', () => {
  const verse = verses.find(({ ref }) => ref === '94:5-6') ?? verses[0];
  const card = (showArabic: boolean, showTranslation: boolean, collection = 'all') =>
    quranCardView(verse, { quran: { showArabic, showTranslation, collection } }, i18n);
  expect(card(true, true)).toMatchObject({
    label: 'AYAH OF THE DAY',
    translation: 'For indeed, with hardship [will be] ease. Indeed, with hardship [will be] ease.',
    reference: 'Surah Ash-Sharh 94:5–6',
  });
  expect(card(true, true).arabic).toMatch(/ ﴿٥﴾ .+ ﴿٦﴾$/);
  expect(card(false, true)).toMatchObject({ arabic: '', size: card(true, true).size });
  expect(card(false, false)).toMatchObject({ arabic: card(true, true).arabic, translation: '' });
  expect([card(true, true, 'hope').label, card(true, true, 'mercy').label]).toEqual([
    'AYAH OF THE DAY · Hope',
    'AYAH OF THE DAY',
  ]);
  expect([90, 91, 190, 191].map((length) => quranTextSize('x'.repeat(length)))).toEqual([
    'large',
    'medium',
    'medium',
    'small',
  ]);
});
