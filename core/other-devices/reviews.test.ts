import { expect, test } from 'vitest';
import { parseHifz } from '@/core/hifz/document';
import type { TasmiReport } from '@/core/hifz/report';
import { buildDaySession, dueToday, nextDue, recordSession } from './reviews';

const TODAY = 20_000;
const report = (change: Partial<TasmiReport>): TasmiReport => ({
  range: { surah: 78, from: 1, to: 40 },
  ayahs: [],
  clean: 40,
  prompted: 0,
  corrected: 0,
  unheard: 0,
  reached: 40,
  seconds: 300,
  at: 1,
  words: [],
  twin: null,
  ...change,
});

test('the better a portion goes, the later it is reviewed', () => {
  let hifz = parseHifz(null);
  const recite = (change: Partial<TasmiReport> = {}) => {
    hifz = recordSession(hifz, report({ at: hifz.sessions.length + 1, ...change }), TODAY);
    const [{ box, due }] = hifz.strengths;
    return [box, due - TODAY];
  };
  expect([recite(), recite()]).toEqual([[1, 2], [2, 4]]); // biome-ignore format: box and days
  expect(recite({ promptWeight: 0.5 })).toEqual([2, 2]);
  expect(recite({ prompted: 1 })).toEqual([2, 1]);
  expect(recite({ corrected: 2 })).toEqual([1, 1]);
  expect(nextDue(hifz.strengths, TODAY)).toBe(hifz.strengths[0]);
  expect(recite({ reached: 12 })).toEqual([1, 0]);
  expect(dueToday(hifz.strengths, TODAY)).toEqual(hifz.strengths);
  expect([recite(), recite(), recite(), recite(), recite()].at(-1)).toEqual([5, 30]);
  expect(hifz.sessions).toHaveLength(11);
});

test("a day's plan fits into its minutes, and drops the old review first", () => {
  const strengths = [
    { surah: 78, from: 1, to: 40, due: TODAY - 1, box: 2, lastAt: 5, sessions: 1 },
    { surah: 2, from: 1, to: 20, due: TODAY + 7, box: 4, lastAt: 3, sessions: 1 },
  ];
  const day = (budget: 0 | 30, learned = 10) => {
    const learnedUpTo = { surah: 67, ayah: learned };
    const input = { strengths, today: TODAY, learnedUpTo, newAyahs: 5, budget, ayahCount: () => 30 };
    const { parts, minutes, carried } = buildDaySession(input);
    return [
      parts.map((part) => `${part.kind} ${part.surah}:${part.from}-${part.to}`),
      minutes,
      carried?.surah,
    ];
  };
  expect(day(0)).toEqual([['new 67:11-15', 'recent 78:1-40', 'old 2:1-20'], 34, undefined]);
  expect(day(30)).toEqual([['new 67:11-15', 'recent 78:1-40'], 26, 2]);
  expect(day(30, 30)).toEqual([['recent 78:1-40', 'old 2:1-20'], 24, undefined]);
});
