import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import {
  rangeOpening,
  rangePart,
  rangeSummary,
  readAyahEntry,
  tileNumberSize,
  withEdge,
  withTyped,
} from './range';

const i18n = createI18n();

test('a choice begins with the whole surah, or with one ayah of it', () => {
  expect(rangeOpening(2)).toEqual({ surah: 2, from: 1, to: 286, whole: true });
  expect(rangeOpening(2, 255)).toEqual({ surah: 2, from: 255, to: 255, whole: false });
  expect(rangeOpening(1, 99)).toMatchObject({ from: 7, to: 7 });
  expect(rangePart({ surah: 1, from: 3, to: 4, whole: true })).toEqual({ surah: 1, from: 1, to: 7 });
});

test.each([
  ['from', 12, 12, 12],
  ['to', 3, 3, 3],
  ['to', 0, 1, 1],
  ['to', 999, 5, 286],
] as const)('ayahs 5 to 10 with "%s" set to %i', (edge, ayah, from, to) => {
  const choice = { surah: 2, from: 5, to: 10, whole: false };
  expect(withEdge(choice, edge, ayah)).toEqual({ ...choice, from, to });
});

test.each([
  ['12', 12],
  ['\u0661\u0662', 12],
  ['\u06f1\u06f2', 12],
  [' 007 ', 7],
  ['0', 0],
  ['12345', null],
  ['1 2', null],
  ['-1', null],
  ['', null],
])('"%s" is typed', (typed, ayah) => {
  expect(readAyahEntry(typed)).toBe(ayah);
});

test('what is typed counts at once, and nothing typed changes nothing', () => {
  const choice = rangeOpening(2, 5);
  expect(withTyped(choice, { edge: 'to', typed: '300' })).toMatchObject({ from: 5, to: 286 });
  expect(withTyped(choice, { edge: 'to', typed: '' })).toBe(choice);
  expect(withTyped(choice, null)).toBe(choice);
});

test('how much it is', () => {
  expect(rangeSummary({ surah: 2, from: 255, to: 255 }, i18n)).toEqual({ count: '1 ayah', pages: 'Page 42' });
  expect(rangeSummary({ surah: 18, from: 1, to: 10 }, i18n)).toEqual({
    count: '10 ayahs',
    pages: 'Pages 293–294',
  });
});

test.each([
  [339, 1, 3, null],
  [345, 1, 3, null],
  [347, 1, 3, 26],
  [350, 1, 3, 27],
  [360, 1, 3, 30],
  [400, 1, 3, 34],
  [680, 1.3, 1, null],
  [360, 1.2, 3, null],
  [360, 1.2, 2, 34],
])('on %i points at text size %f, numbers of %i digits', (width, scale, digits, size) => {
  expect(tileNumberSize(width, scale, digits)).toBe(size);
});
