/*
 * Checks how the tab's list is cut into lines for each segment, query and screen, and how
 * scrolling maps between numbers and pixels. The `lines` helper starts from default settings with
 * the given overrides, and `keys` reduces the result to its keys. Those keys carry the first
 * number on a line, so they show grouping and column width at once.
 */
import { expect, test } from 'vitest';
import { toggleBookmark } from '@/core/document/bookmarks';
import { defaultSettings, withQuran } from '@/core/document/document';
import { createI18n } from '@/core/text/i18n';
import { columnsFor, jumpSpans, lineOf, lineTop, numberAt, type ReadLine, readLines } from './read-lines';
import { surahTabRows } from './surah-rows';

const i18n = createI18n();
const surahs = surahTabRows(i18n);
const phone = columnsFor({ kind: 'phone', wide: false });
const tablet = columnsFor({ kind: 'tablet', wide: true });

const lines = (quran: Parameters<typeof withQuran>[1], query = '', columns = phone) =>
  readLines(query, { settings: withQuran(defaultSettings(), quran), i18n, surahs, columns });
const keys = (all: readonly ReadLine[]) => all.map(({ key }) => key);

test('each segment fills the columns of the screen', () => {
  // One column puts a heading before each juz group. Two columns drop the headings, so surahs run
  // on in pairs, while the grid keeps them even on a phone.
  expect(keys(lines({ seg: 'surah' })).slice(0, 5)).toEqual(['d1', 'r1', 'r2', 'd3', 'r3']);
  expect(keys(lines({ seg: 'surah' }, '', tablet)).slice(0, 3)).toEqual(['r1', 'r3', 'r5']);
  expect(keys(lines({ seg: 'surah', listGrid: true })).slice(0, 4)).toEqual(['d1', 'c1', 'd3', 'c3']);
  // 30 juz at 5 per line make 6 lines.
  expect(lines({ seg: 'juz' }, '', tablet)).toHaveLength(6);
  expect(lines({ seg: 'juz' }, '', columnsFor({ kind: 'phone', wide: true }))).toHaveLength(6);
  expect(lines({ seg: 'page' })).toEqual([{ key: 'page', kind: 'page' }]);
});

test('the saved segment lists bookmarks and notes, or explains how to save', () => {
  expect(lines({ seg: 'saved' })).toMatchObject([{ kind: 'empty', text: /^Nothing saved yet/ }]);
  const { quran } = toggleBookmark(withQuran(defaultSettings(), { notes: { '2:1': 'Read' } }), 2, 255);
  expect(keys(lines({ ...quran, seg: 'saved' }))).toEqual(['b2:255', 'notes', 'n2:1']);
  // 100 bookmarks reach the limit, so the notice follows the saved rows as the last line.
  const bookmarks = Array.from({ length: 100 }, (_, at) => ({ surah: 2, ayah: at + 1, at }));
  expect(lines({ seg: 'saved', bookmarks }).at(-1)).toMatchObject({ text: /^Saved keeps 100 ayahs/ });
});

test.each([
  ['surah', '2:255', ['ayah:2:255']],
  ['page', '2:255', ['page:42']],
  ['surah', 'juz 15', ['juz:15']],
  ['juz', 'juz 15', ['j15']], // its own cell stands for the jump
  ['surah', 'qwrtz', ['none']],
  ['page', 'qwrtz', ['none']],
  ['juz', '  ', keys(lines({ seg: 'juz' }))],
] as const)('%s: looking for "%s"', (seg, query, found) => {
  // Compares just the first lines, because matching surah rows may follow a jump.
  expect(keys(lines({ seg }, query)).slice(0, found.length)).toEqual(found);
});

test('every surah and juz has a place to scroll to, and is the one found there', () => {
  for (const seg of ['surah', 'juz'] as const) {
    for (const listGrid of [false, true]) {
      for (const columns of [phone, tablet]) {
        const all = lines({ seg, listGrid }, '', columns);
        // The upper end of the last span is the highest number: 114 surahs or 30 juz.
        const last = jumpSpans(seg).at(-1)?.[1] ?? 0;
        for (let number = 1; number <= last; number += 1) {
          const at = lineOf(all, number);
          // `lineOf` may point at the heading above, so this steps past it to the line that holds
          // the number.
          const line = all[at].kind === 'divider' ? at + 1 : at;
          expect(lineOf(all, numberAt(all, lineTop(all, at)))).toBe(at);
          // A line reports its first number: with two columns surah 4 shares a line with 3, and 3
          // comes back.
          expect(numberAt(all, lineTop(all, line))).toBeLessThanOrEqual(number);
        }
      }
    }
  }
  // The page line holds no numbers, hence -1 for its index and 0 for the visible number.
  expect(lineOf(lines({ seg: 'page' }), 5)).toBe(-1);
  expect(numberAt(lines({ seg: 'page' }), 0)).toBe(0);
});
