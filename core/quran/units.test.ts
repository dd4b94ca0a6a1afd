import { expect, test } from 'vitest';
import { BASMALA, DEFAULT_SCRIPT, SURAHS } from './surahs';
import * as units from './units';

const { AYAH_COUNT, ayahAt, ayahIndex, ayahWords, juzPortions, pagePortions, portionAyahs } = units;

const everyAyah = SURAHS.flatMap(({ number, ayahs }) =>
  Array.from({ length: ayahs }, (_, i) => ({ surah: number, ayah: i + 1 })),
);

test('the surahs stand in order', () => {
  expect(SURAHS.map((surah) => surah.number)).toEqual(Array.from({ length: 114 }, (_, i) => i + 1));
  expect(SURAHS[1]).toEqual({
    number: 2,
    name: 'Al-Baqara',
    arabic: 'سُورَةُ البَقَرَةِ',
    meaning: 'The Cow',
    revelation: 'Medinan',
    ayahs: 286,
  });
});

test('the bundled texts agree with the surahs', () => {
  const plain = require('../../data/built/layers/ar.json') as { surahs: string[][] };
  const script = require(`../../data/built/layers/${DEFAULT_SCRIPT}.json`) as typeof plain;
  expect(plain.surahs[0][0]).toBe(BASMALA);
  for (const { surahs } of [plain, script])
    expect(surahs.map((surah) => surah.length)).toEqual(SURAHS.map((surah) => surah.ayahs));
});

test('every ayah is found again by its place', () => {
  expect(everyAyah).toHaveLength(AYAH_COUNT);
  everyAyah.forEach((ref, index) => {
    expect(ayahIndex(ref.surah, ref.ayah)).toBe(index);
    expect(ayahAt(index)).toEqual(ref);
  });
});

test.each([
  ['juz', juzPortions, units.juzOf, 30],
  ['page', pagePortions, units.pageOf, 604],
] as const)('every ayah lies in one %s, the one that claims it', (_, portionsOf, unitOf, count) => {
  const covered = Array.from({ length: count }, (_, i) => portionsOf(i + 1)).flatMap((portions, i) =>
    portions.flatMap(({ surah, from, to }) =>
      Array.from({ length: to - from + 1 }, (_, a) => ({ surah, ayah: from + a, unit: i + 1 })),
    ),
  );
  expect(covered).toEqual(everyAyah.map((ref) => ({ ...ref, unit: unitOf(ref.surah, ref.ayah) })));
  expect(portionsOf(0)).toEqual([]);
  expect(portionsOf(count + 1)).toEqual([]);
});

test('pages and juz of the printed mushaf', () => {
  expect(pagePortions(502)).toEqual([
    { surah: 45, from: 33, to: 37 },
    { surah: 46, from: 1, to: 5 },
  ]);
  expect(juzPortions(4)[0]).toEqual({ surah: 3, from: 93, to: 200 });
  expect([1, 30].map((juz) => portionAyahs(juzPortions(juz)))).toEqual([148, 564]);
  expect([units.hizbOf(2, 74), units.hizbOf(2, 75), units.hizbOf(114, 6)]).toEqual([1, 2, 60]);
  expect(
    [
      [7, 206],
      [96, 19],
      [2, 1],
    ].map(([surah, ayah]) => units.sajdahAt(surah, ayah)),
  ).toEqual([{ obligatory: false }, { obligatory: true }, undefined]);
  expect([units.manzilOf(4, 176), units.manzilOf(5, 1), units.rukuOf(2, 8)]).toEqual([1, 2, 3]);
});

test('words are counted by ayah and by stretch', () => {
  expect([1, 2, 3, 4, 5, 6, 7].map((ayah) => ayahWords(1, ayah))).toEqual([4, 4, 2, 3, 4, 3, 9]);
  expect(everyAyah.reduce((sum, ref) => sum + ayahWords(ref.surah, ref.ayah), 0)).toBe(units.quranWords());
  expect(units.wordsBetween(0, 6)).toBe(29);
  expect(units.wordsBetween(5, 4)).toBe(0);
});

test('places outside the Quran give the nearest ayah, and have no words', () => {
  expect([ayahIndex(0, 0), ayahIndex(2, 999), ayahIndex(115, 1)]).toEqual([0, 292, 6230]);
  expect([ayahAt(-1), ayahAt(99_999)]).toEqual([
    { surah: 1, ayah: 1 },
    { surah: 114, ayah: 6 },
  ]);
  expect([units.pageOf(114, 7), units.juzOf(0, 5)]).toEqual([604, 1]);
  expect([ayahWords(1, 8), ayahWords(1, 0), ayahWords(0, 1)]).toEqual([0, 0, 0]);
});
