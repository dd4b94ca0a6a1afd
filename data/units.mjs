import assert from 'node:assert/strict';
import {
  findSurahAyahByAyahId,
  HizbQuarterList,
  JuzList,
  ManzilList,
  PageList,
  RukuList,
} from 'quran-meta/hafs';
import { uthmani, wordsOf } from './uthmani.mjs';

// Makes the table of where each juz, page, ruku and other part of the Quran begins.

const LENGTHS = { juz: 30, pages: 604, rukus: 556, hizbQuarters: 240, manzils: 7 };

export function documents() {
  const units = {
    juz: starts(JuzList),
    pages: starts(PageList),
    rukus: starts(RukuList),
    hizbQuarters: starts(HizbQuarterList),
    manzils: starts(ManzilList),
    words: wordCounts(uthmani().flat()),
  };
  for (const [unit, length] of Object.entries(LENGTHS)) assert.equal(units[unit].length, length, unit);
  assert.equal(units.words.length, 2 * 6236);
  return { 'units.json': units };
}

/** The package counts ayahs from 1, and adds a 0 and a 6237 at the ends of each list. */
const starts = (list) => list.filter((id) => id > 0 && id <= 6236).map((id) => findSurahAyahByAyahId(id));

/** Writes the number of words of each ayah as two base-36 digits. */
const wordCounts = (ayahs) =>
  ayahs.map((ayah) => wordsOf(ayah).length.toString(36).padStart(2, '0')).join('');
