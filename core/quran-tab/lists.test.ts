/*
 * Checks the data behind the tab's lists: surah rows and grids, juz cells, search jumps, the page
 * side, saved places and the verse detail. The tests share one i18n, a blank document, one with a
 * resume place, and the full surah rows. Many expectations are whole English texts with page
 * numbers, so a change of wording or of the page tables shows up here as well as a change of
 * logic.
 */
import { expect, test } from 'vitest';
import { toggleBookmark, togglePageBookmark } from '@/core/document/bookmarks';
import { defaultSettings, withQuran } from '@/core/document/document';
import { SURAHS } from '@/core/quran/surahs';
import { curatedVerses } from '@/core/quran/verses';
import { createI18n } from '@/core/text/i18n';
import { searchJumps, searchJuzCells, searchPageJumps, searchSurahRows } from './jumps';
import { juzCells } from './juz-cells';
import { oftenOpened, pageSideView, startPage } from './page-side';
import { removeSaved, savedView, searchSaved } from './saved';
import { gridLines, inColumns, surahArabicName, surahGroups, surahTabRows } from './surah-rows';
import { verseDetailView } from './verse-detail';

const i18n = createI18n();
const blank = defaultSettings();
/**
 * 2:255 lies on page 42 in juz 3, the numbers that later expectations rest on.
 */
const begun = withQuran(blank, { resume: { surah: 2, ayah: 255 } });
const rows = surahTabRows(i18n);

test('the surahs under the juz in which they begin', () => {
  // Rows are indexed from 0, so `rows[1]` is surah 2.
  expect(rows[1]).toMatchObject({
    revealed: 'madinah',
    meta: 'The Cow · 286 ayahs · p. 2',
    cellMeta: 'The Cow · 286 · p. 2',
    label: '2. Al-Baqara. Revealed in Madinah. The Cow · 286 ayahs · p. 2 · Juz 1',
  });
  expect(rows.every(({ arabic }) => !arabic.includes('سُورَة'))).toBe(true);
  expect(surahArabicName('يس')).toBe('يس');
  const groups = surahGroups(rows, i18n);
  // Joining the groups must give back the rows in order, so grouping neither loses, repeats nor
  // moves a surah.
  expect(groups.flatMap((group) => group.rows)).toEqual(rows);
  // No surah begins in juz 2, so it gets no group and juz 3 comes second.
  expect(groups.slice(0, 2).map(({ heading }) => heading)).toEqual([
    'Juz 1 · Alif Lam Mim',
    'Juz 3 · Tilka’r-Rusul',
  ]);
});

// The last item widens to fill its line: with 4 columns, a and b take 1 each and c takes the
// remaining 2. A full last line leaves the spans at 1, and no items give no lines.
test.each([
  ['abc', 2, [['a1', 'b1'], ['c2']]],
  [
    'abcd',
    2,
    [
      ['a1', 'b1'],
      ['c1', 'd1'],
    ],
  ],
  ['abc', 4, [['a1', 'b1', 'c2']]],
  ['', 2, []],
])('%j in a grid of %i', (items, columns, lines) => {
  const grid = gridLines([...items], columns);
  expect(grid.map((line) => line.map(({ item, span }) => `${item}${span}`))).toEqual(lines);
});

test('columns are never fewer than one', () => {
  expect(inColumns([1, 2, 3], 2)).toEqual([[1, 2], [3]]);
  // Zero columns count as one, which puts every item on its own line.
  expect(inColumns([1, 2], 0)).toEqual([[1], [2]]);
});

test('the juz, and the one in which the user reads', () => {
  expect(juzCells(blank, i18n).some(({ here }) => here)).toBe(false);
  // Filtering first proves that exactly one cell is marked, not just that juz 3 is among the
  // marked ones.
  expect(juzCells(begun, i18n).filter(({ here }) => here)).toMatchObject([
    { juz: 3, label: 'Juz 3. Tilka’r-Rusul. Al-Baqara 253 · p. 42. You are here' },
  ]);
});

test('the search offers ayahs, juz, pages and surahs', () => {
  expect(searchJumps('2:255', i18n)).toMatchObject([
    { key: 'ayah:2:255', title: 'Al-Baqara 2:255', detail: 'Go to this ayah · page 42' },
  ]);
  expect(searchJumps('juz 15', i18n)).toMatchObject([{ key: 'juz:15', detail: 'Starts at Al-Israa 1' }]);
  expect(searchPageJumps('2:255', i18n)).toMatchObject([
    { key: 'page:42', mode: 'page', surah: 2, ayah: 255, title: 'Page 42', detail: 'Al-Baqara · Juz 3' },
  ]);
  // The same number in Western and in Arabic-Indic digits must find the same page.
  for (const query of ['300', '٣٠٠'])
    expect(searchPageJumps(query, i18n).map(({ key }) => key)).toEqual(['page:300']);
  expect(searchPageJumps('kahf 1', i18n).map(({ key }) => key)).toEqual(['page:293']);
  // A juz query gives no page jump; `foundLines` adds the juz jumps itself in the page segment.
  expect(searchPageJumps('juz 3', i18n)).toEqual([]);

  expect(searchSurahRows(rows, ' ')).toEqual(rows);
  expect(searchSurahRows(rows, 'yaseen')).toEqual([rows[35]]);
  // Juz 23 starts inside surah 36, yet the name leads to juz 22, where the surah begins.
  expect(searchJuzCells(juzCells(blank, i18n), 'yaseen').map(({ juz }) => juz)).toEqual([22]);
});

test('the page side shows what is on a page, and lists pages that are often opened', () => {
  // 0 and -5 are raised to the first page, 700 stops at the last one, and 41.6 rounds to 42.
  expect([0, -5, 700, 41.6].map((page) => pageSideView(page, i18n).page)).toEqual([1, 1, 604, 42]);
  expect(pageSideView(604, i18n).on.split(' · ')).toEqual([
    `${SURAHS[111].name} 1–4`,
    'Al-Falaq 1–5',
    'An-Naas 1–6',
  ]);
  expect([startPage(blank), startPage(begun)]).toEqual([1, 42]);
  expect(oftenOpened(i18n).map(({ pageText }) => pageText)).toEqual([
    '42',
    '293',
    '440',
    '531',
    '534',
    '562',
    '582',
  ]);
});

test('saved places, the latest first, and notes in the order of the Quran', () => {
  // Two of these notes survive: surah 2 has 286 ayahs, so 2:300 names no verse, and the note on
  // 3:1 is empty. The keys are out of order to show that the view sorts by place.
  const notes = { '18:10': 'Cave', '2:300': 'nowhere', '2:5': 'Guidance', '3:1': '' };
  // The page is bookmarked after the ayah, so it must be listed first.
  const settings = togglePageBookmark(toggleBookmark(withQuran(blank, { notes }), 36, 1), 604);
  const view = savedView(settings, i18n);
  expect(view.bookmarks.map(({ key, title }) => [key, title])).toEqual([
    ['p604', `Page 604 · ${SURAHS[111].name}`],
    ['36:1', 'Yaseen 36:1'],
  ]);
  expect(view.notes.map(({ key, text }) => [key, text])).toEqual([
    ['n2:5', 'Guidance'],
    ['n18:10', 'Cave'],
  ]);
  // `toBe` compares identity: a blank query hands back the very same view.
  expect(searchSaved(view, '  ')).toBe(view);
  expect(searchSaved(view, 'yasin')).toMatchObject({ bookmarks: [{ surah: 36 }], notes: [] });
  expect(searchSaved(view, 'cav')).toMatchObject({ bookmarks: [], notes: [{ surah: 18 }] });
  expect(searchSaved(view, '604')).toMatchObject({ bookmarks: [{ page: 604 }], notes: [] });

  // Each removal works on the result of the one before. Repeating them afterwards finds nothing
  // and must return the same object.
  const without = view.bookmarks.reduce((now, saved) => removeSaved(now, saved), settings);
  expect(without.quran.bookmarks).toEqual([]);
  for (const saved of view.bookmarks) expect(removeSaved(without, saved)).toBe(without);
});

test('a verse with its surah and its sources', () => {
  const verse = curatedVerses().find(({ ref }) => ref === '2:255') ?? curatedVerses()[0];
  // Both texts are switched off here, to check that the detail carries them regardless.
  const hidden = withQuran(blank, { showArabic: false, showTranslation: false });
  const detail = verseDetailView(verse, hidden, i18n);
  expect(detail).toMatchObject({
    surahTitle: 'Surah Al-Baqara',
    surahInfo: 'The Cow · Surah 2 · Medinan · 286 ayahs',
    sources: [
      'Arabic text: Quranic Universal Library (Uthmani) · qul.tarteel.ai/',
      'Translation: Saheeh International (English)',
    ],
  });
  // An empty string on either side makes the `&&` yield '', so one check covers both texts.
  expect(detail.arabic && detail.translation).not.toBe('');
});
