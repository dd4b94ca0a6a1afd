import { expect, test } from 'vitest';
import { corpus, corpusJson, index, recited } from '../testing/quran';
import { type CorpusJson, QuranCorpus } from './corpus';
import { costTable } from './costs';
import type { AyahPlace } from './places';
import { BASMALA, ISTIADHA, preamblePending, stripPreambles } from './preambles';
import { fnv1aBucket } from './search';
import { wholeAyahFallback } from './whole-ayah';

const table = costTable();
const place = ({ surah, ayah }: AyahPlace) => `${surah}:${ayah}`;

/** The best hit of a search, and whether it decides. */
function look(query: string, hint?: AyahPlace) {
  const { hits, decisive } = index.search(query, hint);
  return hits[0] && { at: place(hits[0]), from: hits[0].queryStart, decisive };
}

test('the corpus has every word of the Quran, and refuses other data', () => {
  expect([
    corpus.wordCount,
    corpus.surahs.length,
    corpus.ayahFirst.flatMap((ayahs) => [...ayahs]).length,
  ]).toEqual([77_430, 114, 6236]);
  expect(corpus.ayahPhonemes(1, 1)).toBe(BASMALA);
  expect(corpus.wordAt(corpus.wordStart[500])).toBe(500);
  expect([corpus.wordAt(-5), corpus.wordAt(corpus.text.length)]).toEqual([0, corpus.wordCount - 1]);
  expect(() => corpus.wordIndex(1, 8, 0)).toThrow('no ayah 1:8');
  expect(() => corpus.wordIndex(1, 1, 4)).toThrow('word 4 out of range for 1:1');

  const { surahs } = corpusJson;
  const broken = { ...surahs[2], ayahs: [surahs[2].ayahs[0], { ...surahs[2].ayahs[1], n: 3 }] };
  for (const [json, reason] of [
    [null, 'v2'],
    [{ v: 2, surahs: surahs.slice(1) }, '114 surahs'],
    [{ v: 2, surahs: surahs.with(2, broken) }, 'surah 3 ayah index 1 has n=3'],
  ] as const)
    expect(() => new QuranCorpus(json as unknown as CorpusJson)).toThrow(reason);
});

test('a stretch of any surah is found at its place', () => {
  for (const { n, ayahCount } of corpus.surahs) {
    const ayah = Math.ceil(ayahCount / 2);
    const { hits } = index.search(recited(n, ayah, ayahCount).slice(0, 120));
    expect(hits[0]).toMatchObject({ surah: n, ayah, word: 0, queryStart: 0, distance: 0 });
  }
});

test("text with several places isn't decisive until more text or a hint decides", () => {
  expect(look(recited(55, 13))).toMatchObject({ decisive: false });
  expect(look(recited(55, 13, 14))).toMatchObject({ decisive: true, at: '55:13' });
  expect(look(recited(2, 134))).toMatchObject({ decisive: false });
  expect(look(recited(2, 134), { surah: 2, ayah: 140 })).toMatchObject({ decisive: true, at: '2:141' });
  expect(index.search(recited(36, 1, 3).slice(0, 11)).hits).toEqual([]);
});

test('preambles are taken off, but the basmala of the Quran itself is its first ayah', () => {
  const surah = recited(112, 1, 2);
  expect(stripPreambles(ISTIADHA + BASMALA + surah, table)).toEqual({
    offset: 72,
    basmala: true,
    basmalaOffset: 40,
  });
  expect(stripPreambles(BASMALA + surah, table)).toEqual({ offset: 32, basmala: true, basmalaOffset: 0 });
  expect(stripPreambles(surah, table)).toEqual({ offset: 0, basmala: false, basmalaOffset: 0 });
  const longer = 'ءَعُۥۥذُبِللَااهِتَمِۦۦعِلعَلِۦۦمِمِنَششَييطَاانِررَجِۦۦم';
  const offsets = [BASMALA.slice(0, 27) + surah, longer.slice(0, 46), longer + surah].map(
    (text) => stripPreambles(text, table).offset,
  );
  expect(offsets).toEqual([27, 0, longer.length]); // however badly they were heard
  expect(
    ['', BASMALA.slice(0, 10), ISTIADHA.slice(0, 30), surah].map((text) =>
      preamblePending(text, surah, table),
    ),
  ).toEqual([true, true, true, false]);
  expect(index.search(ISTIADHA.slice(0, 30)).hits).toEqual([]);
  expect(look(ISTIADHA + BASMALA + surah)).toEqual({ at: '112:1', from: 72, decisive: true });
  expect(look(BASMALA + recited(1, 2))).toEqual({ at: '1:1', from: 0, decisive: true });
});

test('if a long query is unclear, its end is searched alone', () => {
  const query = recited(67, 1, 2).slice(0, 80) + recited(12, 4).slice(0, 100);
  expect(look(query)).toEqual({ at: '12:4', from: 80, decisive: true });
});

test('sounds are hashed by the standard FNV-1a', () => {
  expect(fnv1aBucket(new TextEncoder().encode('hello'), 0)).toBe(0x4f9f2cab % 2 ** 18);
});

test.each([
  ['', null],
  [BASMALA, '1:1 basmala'],
  [ISTIADHA + BASMALA, '1:1 basmala'],
  [ISTIADHA, null],
  [recited(20, 1), '20:1 whole-ayah'],
  [recited(55, 13), '55:13 whole-ayah'], // the first of thirty-one
  ['قققققققققققققق', null],
])('the closest ayah to "%s" is %s', (transcript, expected) => {
  const found = wholeAyahFallback(transcript, corpus);
  expect(found && `${place(found)} ${found.how}`).toBe(expected);
});
