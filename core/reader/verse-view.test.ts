import { expect, test } from 'vitest';
import { defaultSettings, withQuran } from '@/core/document/document';
import { bundledText } from '@/core/quran/bundled-text';
import { BASMALA } from '@/core/quran/surahs';
import type { QuranText } from '@/core/quran/text';
import { createI18n } from '@/core/text/i18n';
import { readingLayers, readingView, type SurahView } from './verse-view';
import { verseWords } from './verse-words';

const i18n = createI18n();
const settings = withQuran(defaultSettings(), { translation: 'en', transliteration: 'en-translit' });

/** How recitations call the words of the second ayah. */
const cuesOf = (text: QuranText, view: SurahView | null) =>
  view && verseWords(text, view, view.ayahs[1], settings, i18n).words.map(({ cue }) => cue);

test('a surah in the script, with its meaning and what begins in it', () => {
  expect(readingLayers(settings)).toEqual(['ar', 'ar-madinah', 'en-translit', 'en']);
  const text = bundledText(...readingLayers(settings));
  const view = readingView(text, 2, settings, i18n);
  expect(view).toMatchObject({
    title: 'Surah Al-Baqara',
    subtitle: 'The Cow · Surah 2 · Medinan · 286 ayahs',
    basmala: BASMALA,
    arabicFont: 'madinah',
  });
  expect(view?.credit.match(/ · /g)).toHaveLength(2);
  expect(view?.ayahs).toHaveLength(286);
  expect(view?.ayahs[1]).toMatchObject({ ayah: 2, mark: '' });
  expect(cuesOf(text, view)).toEqual([1, 2, 3, 4, 6, 8, 9]);
  expect(view?.ayahs.every((ayah) => ayah.arabic && ayah.translit && ayah.translation)).toBe(true);
  expect([1, 9].map((surah) => readingView(text, surah, settings, i18n)?.basmala)).toEqual(['', '']);
  expect([0, 115].map((surah) => readingView(text, surah, settings, i18n))).toEqual([null, null]);
});

test('the plain text is shown until the script has loaded, and only shown texts are credited', () => {
  const text = bundledText('ar');
  const view = readingView(text, 112, settings, i18n);
  expect(view).toMatchObject({ arabicFont: '', credit: 'Text: Quranic Universal Library (Uthmani)' });
  expect(view?.ayahs[0]).toMatchObject({ mark: '﴿١﴾', translation: '' });
  expect(view?.ayahs[0].arabic).not.toBe('');
  expect(cuesOf(text, readingView(text, 2, settings, i18n))).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9]);
});

test('an Arabic interface shows no translation', () => {
  const arabic = createI18n('ar-EG');
  expect(readingLayers(settings, arabic)).toEqual(['ar', 'ar-madinah', 'en-translit']);
  const view = readingView(bundledText('ar', 'ar-madinah', 'en-translit', 'en'), 112, settings, arabic);
  expect(view?.ayahs[0]).toMatchObject({ translation: '', translitDir: 'ltr' });
  expect(view?.ayahs[0].translit).not.toBe('');
});
