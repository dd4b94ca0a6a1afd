import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { bundledText, EVERY_AYAH } from './bundled-text';
import { ayahBody, pageLayers, pageView } from './page-view';
import { juzStart, pageHolds, pageStart, placeLine, spreadPages } from './pages';
import { ayahMarkRows, ayahStarts, opensQuarter, quarterSay, rukuMark, sajdahSay } from './signs';
import { SURAHS } from './surahs';
import { QuranText } from './text';
import { RUKU_COUNT } from './units';
import { bareAyah, cutEndMark } from './words';

const i18n = createI18n();
const plain = { quran: { tajweed: false } };
const coloured = { quran: { tajweed: true } };
const text = bundledText(...pageLayers(coloured));

test.each([
  ['plain', plain],
  ['coloured', coloured],
])('the %s pages hold every ayah in order, letter by letter', (_, settings) => {
  const pages = Array.from({ length: 604 }, (_, i) => pageView(text, i + 1, settings, i18n));
  const portions = pages.flatMap((page) => page?.portions ?? []);
  const ayahs = portions.flatMap((portion) => portion.ayahs);
  expect(ayahs.map(({ surah, ayah }) => ({ surah, ayah }))).toEqual(EVERY_AYAH);
  for (const { surah, ayah, body, mark, cueTokens } of ayahs) {
    const stored = cutEndMark(text.ayah('ar-madinah', surah, ayah));
    expect([body, mark]).toEqual([bareAyah(stored.body), stored.mark]);
    expect(cueTokens).toHaveLength(body.split(' ').length);
  }
  expect(portions.flatMap(({ band }) => band || [])).toEqual(SURAHS.map(({ arabic }) => arabic));
  expect(portions.filter(({ basmala }) => basmala)).toHaveLength(112);
});

test('single pages', () => {
  const opening = pageView(text, 1, plain, i18n);
  expect(opening).toMatchObject({
    numberText: '١',
    header: SURAHS[0].arabic,
    juz: 'Juz 1',
    label: 'Page 1 · Al-Faatiha · Juz 1',
    short: true,
    portions: [{ surah: 1, from: 1, to: 7, band: SURAHS[0].arabic, basmala: '' }],
  });
  expect(pageView(text, 187, plain, i18n)?.portions.at(-1)).toMatchObject({ surah: 9, basmala: '' });
  expect(pageView(text, 3, plain, i18n)?.short).toBe(false);
  expect([0, 605, 1.5].map((page) => pageView(text, page, plain, i18n))).toEqual([null, null, null]);
  const nothing = new QuranText((_, answer) => answer(null));
  expect(pageView(nothing, 1, plain, i18n)).toBeNull();
  expect(ayahBody(bundledText('ar-madinah'), 1, 1, coloured, i18n)).toMatchObject({
    tajweed: null,
    cueTokens: [0, 0, 0, 0],
  });
});

test('what begins and ends at an ayah', () => {
  const labels = (surah: number, ayah: number) => ayahStarts(surah, ayah, i18n).map(({ label }) => label);
  expect(labels(2, 142)).toEqual(['Juz 2', 'Hizb 3', 'P. 22']);
  expect(labels(1, 1)).toEqual(['Juz 1', 'Hizb 1']);
  expect(labels(2, 26)).toEqual(['¼ · Hizb 1']);
  expect(labels(2, 8)).toEqual([]);
  expect(opensQuarter(4, 1)).toBe(false);
  expect(quarterSay(4, 1, i18n)).toBe('The second half of hizb 8 begins here');

  const rukus = EVERY_AYAH.filter(({ surah, ayah }) => rukuMark(surah, ayah, i18n));
  expect(rukus).toHaveLength(RUKU_COUNT);
  expect(rukuMark(2, 7, i18n)).toMatchObject({ n: 1, of: 40, count: 7, inJuz: 2, juz: 1, inside: '٧' });
  expect(rukuMark(1, 7, i18n)?.say).toBe('Ruku 1 of 1 in Al-Faatiha ends here · 7 ayahs · ruku 1 of juz 1');

  const [one, differ] = [sajdahSay(22, 18, i18n), sajdahSay(22, 77, i18n)];
  expect(one).not.toBe(differ);
  expect([sajdahSay(38, 24, i18n), sajdahSay(96, 19, i18n), sajdahSay(2, 1, i18n)]).toEqual([
    differ,
    one,
    '',
  ]);
  expect(ayahMarkRows(96, 19, i18n).map(({ kind }) => kind)).toEqual(['sajdah', 'ruku']);
});

test('pages and juz by number', () => {
  expect([5, 6, 1, 604, 1000].map((page) => spreadPages(page, true))).toEqual([
    [5, 6],
    [5, 6],
    [1, 2],
    [603, 604],
    [603, 604],
  ]);
  expect([6, 0, 1000, Number.NaN].map((page) => spreadPages(page, false))).toEqual([[6], [1], [604], [1]]);
  expect([pageStart(12), juzStart(30), juzStart(99)]).toEqual([
    { surah: 2, ayah: 77 },
    { surah: 78, ayah: 1 },
    { surah: 78, ayah: 1 },
  ]);
  expect(pageHolds(502, i18n)).toBe('Al-Jaathiya 33–37 · Al-Ahqaf 1–5');
  expect(placeLine(2, 255, i18n)).toBe('Juz 3 · Hizb 5 · P. 42');
  expect(placeLine(2, 255, i18n, 7)).toBe('Juz 3 · Hizb 5 · P. 7');
});
