import { expect, test } from 'vitest';
import { breathGroups, drillCourse, lessonCourse, type Stop } from './course';

const words = (count: number, ...pauses: number[]) =>
  Array.from({ length: count }, (_, at) => (pauses.includes(at) ? '\u06da' : 'word'));

test.each([
  [words(12, 5), [[0, 12]]],
  [
    words(13),
    [
      [0, 7],
      [7, 13],
    ],
  ],
  [
    words(13, 5),
    [
      [0, 6],
      [6, 13],
    ],
  ],
  [
    words(20, 2, 9),
    [
      [0, 10],
      [10, 20],
    ],
  ], // a pause after two words is no breath
  [[], [[0, 0]]],
])('%#. a long ayah is cut at its pauses', (ayah, expected) => {
  // biome-ignore format: one line a case
  expect(breathGroups(ayah, true).map(({ from, to }) => [from, to])).toEqual(expected);
  expect(breathGroups(ayah, false)).toEqual([{ from: 0, to: ayah.length }]);
});

const told = (stops: readonly Stop[]) =>
  stops.map(({ kind, from, to, breath, target }) =>
    [kind, from === to ? from : `${from}-${to}`, breath && `${breath.n}/${breath.of}`, `x${target}`]
      .filter((part) => part !== undefined)
      .join(' '),
  );

test('a lesson goes ayah by ayah, joins them, and ends with the whole', () => {
  const wordsOf = (ayah: number) => words(ayah === 5 ? 14 : 6);
  const plan = { repeats: 10, breathGroups: true };
  expect(told(lessonCourse({ surah: 2, from: 4, to: 6 }, wordsOf, plan))).toEqual([
    'ayah 4 x10',
    'breath 5 1/2 x1',
    'breath 5 2/2 x1',
    'ayah 5 x10',
    'join 4-5 x1',
    'ayah 6 x10',
    'join 4-6 x1',
    'whole 4-6 x5',
  ]);
  expect(told(lessonCourse({ surah: 2, from: 1, to: 1 }, wordsOf, { ...plan, repeats: 1 }))).toEqual([
    'ayah 1 x1',
    'whole 1 x1',
  ]);
});

test('chosen ayahs are joined only where they are neighbours', () => {
  const plan = { repeats: 3, breathGroups: true, joinRepeats: 2 };
  const short = () => words(4);
  expect(told(drillCourse([3, 5, 6], short, plan))).toEqual([
    'ayah 3 x3',
    'ayah 5 x3',
    'ayah 6 x3',
    'join 5-6 x2',
  ]);
  expect(told(drillCourse([5, 6], short, { ...plan, joinRepeats: 0 }))).toEqual(['ayah 5 x3', 'ayah 6 x3']);
});
