import { expect, test } from 'vitest';
import { SURAHS } from '@/core/quran/surahs';
import { searchSurahs } from './search-surahs';

test('a list of surahs is narrowed without guessing', () => {
  const numbers = (typed: string) => searchSurahs(SURAHS, typed).map(({ number }) => number);
  expect(numbers('')).toHaveLength(114);
  expect(numbers('11')).toEqual([11, 110, 111, 112, 113, 114]);
  expect(numbers('mulk')).toEqual([67]);
  expect(numbers('the cow')).toEqual([2]);
});
