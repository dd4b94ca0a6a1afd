import { expect, test } from 'vitest';
import { QURAN_PACKS } from './built-in-voices';
import { ayahTicks, packCues, packFiles, wordAt } from './packs';

const [bundled, downloaded, translation] = QURAN_PACKS;

test('files are found inside the app first, then among the downloads', () => {
  const store = {
    has: (_: string, file: string) => file === '2.mp3',
    url: (pack: string, file: string) => `store:${pack}/${file}`,
  };
  const files = packFiles(bundled, store);
  expect([1, 2, 3].map(files.has)).toEqual([true, true, false]);
  expect([1, 2, 3].map(files.url)).toEqual([
    'audio/quran/rovask/1.mp3',
    'store:rovask/2.mp3',
    'store:rovask/3.mp3',
  ]);
  expect(files.prelude('basmala')).toBe('audio/quran/rovask/bismillah.mp3');
  expect(packFiles(downloaded, store).prelude('basmala')).toBeUndefined();
  expect(packFiles(translation, { ...store, has: () => true }).prelude('basmala')).toBeUndefined();
  expect(packFiles(downloaded).has(1)).toBe(false);
});

test('a seek bar has a tick for each ayah after the first', () => {
  const cues = packCues(
    {
      id: 'x',
      surahs: {
        1: [
          [0, 2500],
          [2500, 10_000],
        ],
      },
    },
    1,
  );
  expect(ayahTicks(cues, 0)).toEqual([0.25]);
  expect(ayahTicks(cues, 2000)).toEqual([1]);
  expect(ayahTicks([], 0)).toEqual([]);
});

test.each([
  [-1, 0],
  [0, 1],
  [579, 1],
  [580, 2],
  [5000, 3],
])('at %i ms word %i is recited', (ms, word) => {
  expect(
    wordAt(
      [
        [0, 1],
        [580, 2],
        [1409, 3],
      ],
      ms,
    ),
  ).toBe(word);
  expect(wordAt([], ms)).toBe(0);
});
