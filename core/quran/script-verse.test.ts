import { expect, test } from 'vitest';
import { carriedText } from './sample';
import {
  mushafAyah,
  mushafVerse,
  scriptVerse,
  TIED,
  tokenPieces,
  tokenText,
  withMushaf,
} from './script-verse';
import { QuranText } from './text';

const text = carriedText('ar');
const verse = (surah: number, from: number, to = from) => ({
  surah,
  from,
  to,
  arabic: text.surah('ar', surah).slice(from - 1, to),
});

test('a few ayahs in the script of the mushaf, with each recited word at its place', () => {
  const two = mushafVerse(text, verse(2, 2, 3));
  expect(two?.ayahs.map(({ mark }) => mark)).toEqual(['٢', '٣']);
  // The plain text counts the pause signs after the fourth and the fifth word.
  expect(two?.tokens.slice(0, 10).map((token) => token.length > 0)).toEqual([
    true,
    true,
    true,
    true,
    false,
    true,
    false,
    true,
    true,
    true,
  ]);
  expect(two?.tokens[9]).toBe(`${TIED}٢`);
  expect([two?.index(2, 4), two?.index(3, 1), two?.index(1, 1), two?.index(4, 1)]).toEqual([3, 10, -1, -1]);
  expect(mushafVerse(text, { ...verse(2, 2, 3), arabic: ['قل', 'قل'] })).toBeNull();
});

test('while the script’s text isn’t there the plain words stay', () => {
  const nothing = new QuranText((_, answer) => answer(null));
  expect([withMushaf(nothing), scriptVerse(nothing, verse(1, 1))]).toEqual([false, null]);
  expect(mushafAyah(nothing, 1, 1, ['قل'])).toEqual({ tokens: ['قل'], own: false });
  expect(mushafAyah(text, 1, 1, [])).toEqual({ tokens: [], own: false });
});

test('another script has its own words and numbers, which recitations don’t count', () => {
  const surahs = Array.from({ length: 114 }, () => ['قُلۡ هُوَ ١', 'ٱللَّهُ ٢']);
  const own = new QuranText((id, answer) => answer({ id, sha256: '', surahs }));
  const read = scriptVerse(own, verse(112, 1, 2), 'indopak');
  expect(read?.tokens).toEqual(['قُلۡ', 'هُوَ', `${TIED}١`, 'ٱللَّهُ', `${TIED}٢`]);
  expect(read?.index(112, 1)).toBe(-1);
});

test('tokens are drawn with the spaces between them', () => {
  const tokens = ['a', '', 'b', `${TIED}7`];
  expect(tokenText(tokens)).toBe(`a b${TIED}7`);
  expect(tokenPieces(tokens, 2, 2)).toEqual([]);
  expect(tokenPieces(tokens, 2)).toEqual([
    { i: 2, text: 'b' },
    { i: 3, text: `${TIED}7` },
  ]);
});
