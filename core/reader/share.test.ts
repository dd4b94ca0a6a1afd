import { expect, test } from 'vitest';
import { scriptLayers } from '@/core/content/list';
import { defaultSettings, withQuran } from '@/core/document/document';
import { bundledText, EVERY_AYAH } from '@/core/quran/bundled-text';
import { createI18n } from '@/core/text/i18n';
import { goToRows, typedPage } from './go-to';
import { shareContent, shareText } from './share';

const i18n = createI18n();

test('an ayah is shared with its reference and the sources of its texts', () => {
  const text = bundledText('ar', 'ar-madinah', 'en');
  const shared = shareText(shareContent(text, defaultSettings(), i18n, 'en', 112, 1)).split('\n\n');
  expect(shared).toHaveLength(3);
  expect(shared[0]).toBe(text.ayah('ar-madinah', 112, 1));
  expect(shared[2]).toMatch(/^Al-Ikhlaas 112:1 · .+ · .+/);
  const arabicOnly = shareContent(bundledText('ar'), defaultSettings(), i18n, '', 112, 1);
  expect(shareText(arabicOnly).split('\n\n')).toHaveLength(2);
  expect(arabicOnly.arabic).toBe(text.ayah('ar', 112, 1));
});

test('in every script, the copied text can be drawn by the fonts of other apps', () => {
  for (const { id: script } of scriptLayers()) {
    const text = bundledText('ar-madinah', script);
    const settings = withQuran(defaultSettings(), { script });
    const copied = EVERY_AYAH.map(({ surah, ayah }) =>
      shareText(shareContent(text, settings, i18n, '', surah, ayah)),
    );
    expect(copied.filter((shared) => /[\p{Co}\ufd35-\ufd3d\ufd40-\ufdbb]/u.test(shared))).toEqual([]);
  }
});

test('the go-to sheet leads to an ayah, a juz, or up to six surahs', () => {
  expect(goToRows('  ', i18n)).toBeNull();
  expect(goToRows('qqqq', i18n)).toEqual([]);
  expect(goToRows('2:255', i18n)?.[0]).toMatchObject({ to: { surah: 2, ayah: 255 }, isSurah: false });
  expect(goToRows('36', i18n)?.map(({ title }) => title)).toEqual(['Yaseen', 'Page 36']);
  expect(goToRows('al', i18n)?.filter(({ isSurah }) => isSurah).length).toBeLessThanOrEqual(6);
  expect(['604', '605', '0', ''].map(typedPage)).toEqual([604, null, null, null]);
});
