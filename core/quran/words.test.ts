import { expect, test } from 'vitest';
import { mushafAyahTokens } from '@/core/other-devices/mushaf-words';
import { mushafMark, mushafTokens } from './align';
import { bundledText, EVERY_AYAH } from './bundled-text';
import { BASMALA } from './surahs';
import {
  arabicNumber,
  ayahMark,
  bareAyah,
  cueTokens,
  cutEndMark,
  isWord,
  withNumberTied,
  withoutNumber,
} from './words';

const text = bundledText('ar', 'ar-madinah', 'ar-tajweed');
const plain = (surah: number, ayah: number) => text.ayah('ar', surah, ayah);
const madinah = (surah: number, ayah: number) => text.ayah('ar-madinah', surah, ayah);

/** The ayahs in which the two texts divide their words differently. */
const UNEVEN = ['2:181', '8:6', '13:37', '15:7', '27:20', '36:22'];

test('in every ayah the words of the mushaf stand at the places that recitations count', () => {
  const unlit: string[] = [];
  for (const { surah, ayah } of EVERY_AYAH) {
    const { body, mark } = cutEndMark(madinah(surah, ayah));
    expect(mark).toBe(arabicNumber(ayah));
    const shown = bareAyah(body);
    const cues = cueTokens(plain(surah, ayah), shown);
    if (cues.includes(0)) unlit.push(`${surah}:${ayah}`);
    else expect(cues.map((cue) => isWord(plain(surah, ayah).split(' ')[cue - 1]))).not.toContain(false);

    const tokens = mushafAyahTokens(text, surah, ayah) ?? [];
    expect(tokens).toHaveLength(plain(surah, ayah).split(' ').length);
    const words = tokens.filter((token) => token && !/^[\u06de\u06e9]$/.test(token));
    expect(words.join(' ')).toBe(shown);
  }
  expect(unlit).toEqual(UNEVEN);
});

test('words and signs of single ayahs', () => {
  expect(cueTokens(plain(2, 2), bareAyah(cutEndMark(madinah(2, 2)).body))).toEqual([1, 2, 3, 4, 6, 8, 9]);
  expect(cueTokens(plain(2, 26), bareAyah(madinah(2, 26)))[0]).toBe(2); // the sign of the quarter is number 1
  expect(cueTokens('قل هو', 'قل')).toEqual([0]);
  // The IndoPak script glues its pause signs to the words, and ends in a number and a sign.
  expect(cueTokens('ذَٰلِكَ ٱلْكِتَٰبُ ۛ فِيهِ', 'ذٰلِكَ الۡكِتٰبُ\ufd50 فِيۡهِ ٢\ufd92')).toEqual([1, 2, 4, 0]);
  expect(plain(1, 1)).toBe(BASMALA);
  expect(mushafMark(text, 2, 72)).toBe('٧٢');
  expect(cutEndMark('قل ٢٥٥')).toEqual({ body: 'قل', mark: '٢٥٥' });
  expect(cutEndMark('قل٢٥٥').mark + cutEndMark('قل 255').mark).toBe('');
  expect(ayahMark(286)).toBe('﴿٢٨٦﴾');
  expect(['قل هو ١ۚ', 'قل هو\u00a0١', 'قل هو'].map(withNumberTied)).toEqual([
    'قل هو\u00a0١ۚ',
    'قل هو\u00a0١',
    'قل هو',
  ]);
  expect(['قل هو \uf500', 'قل هو\u00a0١', 'قل هو'].map(withoutNumber)).toEqual(Array(3).fill('قل هو'));
});

test.each([
  ['ابت ابتث اب', 'ابت ابتثجح', ['ابت', 'ابتثجح', '']],
  ['ابتثج', 'اب تثج', ['اب تثج']],
  ['ابت', 'ا ب ت', null],
  ['۞ ابت ۚ اب', 'ابتۚ اب', ['۞', 'ابتۚ', '', 'اب']],
])('the words of %j against %j', (own, mushaf, tokens) => {
  expect(mushafTokens(own, mushaf)).toEqual(tokens);
});
