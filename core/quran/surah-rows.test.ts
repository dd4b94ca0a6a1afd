import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { surahRows } from './surah-rows';
import { SURAHS } from './surahs';

test('a surah without a recitation is text only', () => {
  const rows = surahRows(SURAHS.slice(0, 2), createI18n(), (surah) => surah === 2);
  expect(rows.map(({ meta }) => meta)).toEqual([
    'The Opening · 7 ayahs · 1 ruku · text only',
    'The Cow · 286 ayahs · 40 rukus',
  ]);
});
