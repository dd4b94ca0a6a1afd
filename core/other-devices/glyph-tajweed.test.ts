import { expect, test } from 'vitest';
import { ownTajweedLayer, tajweedMarks } from './glyph-tajweed';

const words = ['0:12-,40ai,7c', '1:3z,x,5A,9b', ''];

test.each(['', '0,4,a', '|', ' | '])('%j marks nothing', (marks) => {
  expect(tajweedMarks(marks, words)).toEqual({ whole: [], split: [] });
});

test('words are coloured whole or glyph by glyph, and damaged marks are ignored', () => {
  expect(tajweedMarks('0,4,c 5,9,z 5,9 5,9,-,a 10,12,i|13,18,0 19,22,1 23,25,2 23,25,9', words)).toEqual({
    whole: [
      { start: 0, end: 4, group: 'madd2' },
      { start: 10, end: 12, group: 'ghunnah' },
    ],
    split: [
      {
        start: 13,
        end: 18,
        plainJoins: false,
        glyphs: [12, 40, 7],
        groups: [null, 'silent', 'madd2'],
        parted: [{ glyph: 1, groups: ['silent', 'ghunnah'] }],
      },
      { start: 19, end: 22, plainJoins: true, glyphs: [3, 9], groups: [null, 'silent'] },
    ],
  });
});

test('each script has its own layer of colours, the plain text none', () => {
  expect(['ar-madinah', 'ar-indopak', 'ar'].map(ownTajweedLayer)).toEqual([
    'ar-madinah-tajweed',
    'ar-indopak-tajweed',
    null,
  ]);
});
