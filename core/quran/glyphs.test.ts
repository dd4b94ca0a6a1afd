import { expect, test } from 'vitest';
import { bandGlyphSize, juzNameText, surahNameText } from './glyphs';

test('names by their glyphs', () => {
  expect([surahNameText(1), surahNameText(114, true)]).toEqual(['\ue001', '\ue072\ue000']);
  expect([surahNameText(0), surahNameText(115), juzNameText(30), juzNameText(31)]).toEqual([
    '',
    '',
    '\ue01e',
    '',
  ]);
  expect(bandGlyphSize(360, 41, 2)).toBe(38.5);
  expect(bandGlyphSize(360, 41, 3)).toBeCloseTo(38.33);
  expect(bandGlyphSize(0, 41, 2)).toBe(0);
});
