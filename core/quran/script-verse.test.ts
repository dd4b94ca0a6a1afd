import { expect, test } from 'vitest';
import { mushafVerse } from '@/core/other-devices/mushaf-words';
import { bundledText } from './bundled-text';
import { mushafAyah, scriptVerse, TIED, tokenPieces, tokenText, withMushaf } from './script-verse';
import { QuranText } from './text';

const text = bundledText('ar');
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

test('the plain words stay until the script’s text is loaded', () => {
  const nothing = new QuranText((_, answer) => answer(null));
  expect([withMushaf(nothing), scriptVerse(nothing, verse(1, 1))]).toEqual([false, null]);
  expect(mushafAyah(nothing, 1, 1, ['قل'])).toEqual({ tokens: ['قل'], own: false });
  expect(mushafAyah(text, 1, 1, [])).toEqual({ tokens: [], own: false });
});

test('another script has its own words, which light up as far as they are those of the recitation', () => {
  const surahs = Array.from({ length: 114 }, () => ['قُلۡ هُوَ ١', 'بَعۡدَ مَا سَمِعَ ٢']);
  const own = new QuranText((id, answer) => answer({ id, sha256: '', surahs }));
  const range = { surah: 2, from: 1, to: 2, arabic: ['قُلْ ۛ هُوَ', 'بَعْدَمَا سَمِعَ'] };
  const read = scriptVerse(own, range, 'indopak');
  const tokens = ['قُلۡ', 'هُوَ', `${TIED}١`, 'بَعۡدَ', 'مَا', 'سَمِعَ', `${TIED}٢`];
  expect(read?.tokens).toEqual(tokens);
  const lit = (ayah: number, word: number) => tokens.filter((_, at) => read?.isLit(at, { ayah, word }));
  expect([lit(1, 3), lit(1, 2), lit(2, 1)]).toEqual([['هُوَ'], [], ['بَعۡدَ', 'مَا', 'سَمِعَ']]);
  expect([read?.index(1, 3), read?.index(2, 1)]).toEqual([1, -1]);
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
