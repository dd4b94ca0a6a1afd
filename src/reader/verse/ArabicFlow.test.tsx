// @vitest-environment jsdom
import { render } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { bundledText } from '@/core/quran/bundled-text';
import { verseWords } from '@/core/reader/verse-words';
import { createI18n } from '@/core/text/i18n';
import { runsOf } from './ArabicFlow';

test('in the IndoPak script the playing word is highlighted, and no line begins with a sign or the number', () => {
  const arabic = 'قُلْ هُوَ\u00a0ۚ اللّٰهُ اَحَدٌ ١ۚ';
  const verse = { ayah: 1, mark: '', arabic, translit: '', translation: '' };
  const { words, mark } = verseWords(
    bundledText('ar'),
    { surah: 112, arabicFont: 'indopak' },
    { ...verse, translitDir: 'ltr', translationDir: 'ltr' },
    defaultSettings(),
    createI18n(),
  );
  expect(mark).toBe('');
  const heard = words.findIndex(({ cue }) => cue === 2);
  for (const lit of [-1, heard]) {
    const { container } = render(<Text>{runsOf(words, lit)}</Text>);
    expect(container.textContent).toBe('قُلْ هُوَ\u00a0ۚ اللّٰهُ اَحَدٌ\u00a0١ۚ');
    expect(container.querySelector('span')?.textContent).toBe(lit < 0 ? undefined : 'هُوَ\u00a0ۚ');
  }
});
